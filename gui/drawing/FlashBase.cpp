#include "gui/drawing/FlashBase.h"

#include "graphics/IRender.h"
#include "gui/drawing/UiTables.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"
#include "visuals/mirvocegui/VirtualTexture.h"

#include <CEGUI/Window.h>

#include <algorithm>
#include <functional>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using MirvoCEGUI::MirvoCEGUIInstance;

// Such a movie stands in the middle of the screen, which shows all of it that lies there.
static bool IsWholePage(const Swivo::IMovie& film) { return film.GetSize() == Math::Vector2{1024, 768}; }

static Math::Vector2 GetRoom(const Swivo::IMovie& film) {
    return IsWholePage(film) ? MirvoCEGUIInstance().GetSize() : film.GetSize();
}

class FlashBase::Movie : public MirvoCEGUI::VirtualTexture {
public:
    explicit Movie(com_ptr<Swivo::IMovie> shown)
        : VirtualTexture(MakeName(L"Flash"), GetRoom(*shown) * MirvoCEGUIInstance().GetScale()), film(std::move(shown)),
          window(*MirvoCEGUI::CreateWindowFromLookNFeel(L"VirtualTexture/Template")) {
        if (IsWholePage(*film)) {
            window.setHorizontalAlignment(CEGUI::HA_CENTRE);
            window.setVerticalAlignment(CEGUI::VA_CENTRE);
            window.setClippedByParent(false);
            window.setPixelAligned(false);
            View(&window).SetSize(GetRoom(*film).x, GetRoom(*film).y);
        }
        window.setDestroyedByParent(false);
        window.setAlwaysOnTop(true);
        window.setMousePassThroughEnabled(false);
        for (const CEGUI::String& event : {CEGUI::Window::EventMouseButtonDown, CEGUI::Window::EventMouseButtonUp})
            window.subscribeEvent(event, [](const CEGUI::EventArgs&) { return true; });
        ShowIn(window);
        Hide();
    }

    ~Movie() override { MirvoCEGUI::DestroyWindow(&window); }

    void Update(float seconds) override { film->Update(seconds); }

    void DrawContent() override {
        constexpr int PixelView = 4 * 3 + 1;
        Graphics::IRender& render = *MirvoCEGUIInstance().GetSystem().render;
        Math::Vector2 rim = (GetRoom(*film) - film->GetSize()) * 0.5f;
        float scale = MirvoCEGUIInstance().GetScale();
        render.PushMatrix(PixelView, Math::Translation({rim.x, rim.y, 0}) * Math::Scaling({scale, scale, 1}));
        film->Draw();
        render.PopMatrix(PixelView);
    }

    void AttachTo(View parent) {
        if (parent) parent.Get()->addChild(&window);
    }

    void Show() {
        window.moveToFront();
        window.enable();
        window.show();
        if (window.getParent() == GetScreen().Get()) window.setModalState(true);
    }

    void Release() {
        window.setModalState(false);
        window.disable();
    }

    void Hide() {
        Release();
        window.hide();
    }

    const com_ptr<Swivo::IMovie> film;

private:
    CEGUI::Window& window;
};

FlashBase::FlashBase() = default;
FlashBase::~FlashBase() = default;
void FlashBase::Clear() { movies.clear(); }

template <class F> void FlashBase::ForEach(int id, F action) {
    if (id != All && !movies.contains(id)) Log(Level::Error, L"Flash movie is not loaded");
    for (auto& [number, movie] : movies)
        if (id == All || id == number) std::invoke(action, *movie);
}

bool FlashBase::LoadFile(int id, const std::wstring& file, Swivo::Listener listener, View parent) {
    auto film = Swivo::IMovie::Open(MirvoCEGUI::MirvoCEGUIInstance().GetSystem(), file, std::move(listener));
    if (!film) {
        Log(Level::Error, L"Unable to create flash movie");
        return false;
    }
    movies[id] = std::make_unique<Movie>(film);
    movies[id]->AttachTo(parent);
    return true;
}

void FlashBase::LoadFiles(const std::wstring& table, const Swivo::Listener& listener) {
    for (const auto& [id, file] : LoadUiTable<StringIndexTable>(table)) LoadFile(id, file.WString, listener);
}

void FlashBase::Play(int id) {
    ForEach(id, [](Movie& movie) {
        movie.film->GotoFrame(0);
        movie.film->Play();
    });
}

void FlashBase::Stop(int id) {
    // Whoever hears of an end may destroy all this.
    std::vector<com_ptr<Swivo::IMovie>> films;
    for (auto& [number, movie] : movies)
        if (id == All || id == number) films.push_back(movie->film);
    for (auto& film : films) film->Stop();
}

void FlashBase::SetFrame(int id, uint32_t frame) {
    ForEach(id, [&](Movie& movie) { movie.film->GotoFrame(frame); });
}

bool FlashBase::IsPlaying(int id) const {
    return std::ranges::any_of(
        movies, [&](auto& entry) { return (id == All || id == entry.first) && entry.second->film->IsPlaying(); });
}

void FlashBase::SetVariable(int id, const std::wstring& name, const std::wstring& value) {
    ForEach(id, [&](Movie& movie) { movie.film->SetVariable(name, value); });
}

void FlashBase::ShowAll() { ForEach(All, &Movie::Show); }
void FlashBase::HideAll() { ForEach(All, &Movie::Hide); }
void FlashBase::ReleaseModal() { ForEach(All, &Movie::Release); }
void FlashBase::AttachTo(int id, View parent) {
    ForEach(id, [&](Movie& movie) { movie.AttachTo(parent); });
}

}
