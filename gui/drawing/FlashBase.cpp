/*
 * Plays Flash movies inside the interface, each drawn into a virtual texture that a window of its
 * own shows. FlashBase keeps them by number and hands most calls to the Movie objects through
 * ForEach. Loading leaves a movie hidden, and showing and playing are separate steps. Input is
 * separate as well: Show takes it, while Release gives it back and leaves the picture standing.
 */
#include "gui/drawing/FlashBase.h"

#include "graphics/IRender.h"
#include "gui/drawing/UiTables.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"
#include "visuals/mirvocegui/VirtualTexture.h"

#include <CEGUI/GUIContext.h>
#include <CEGUI/Window.h>

#include <algorithm>
#include <functional>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using MirvoCEGUI::MirvoCEGUIInstance;

constexpr Math::Vector2 Page{1024, 768};

// A parent narrower than a page counts as a frame, which a page film has to fill. No parent counts
// as the screen.
static bool IsFrame(View parent) { return parent && parent.GetSize().x < Page.x; }

// A film of a whole page stands in the middle of the screen, which shows all of it that lies there.
static Math::Vector2 GetRoom(const Swivo::IMovie& film, View parent) {
    if (film.GetSize() != Page) return film.GetSize();
    return IsFrame(parent) ? parent.GetSize() : MirvoCEGUIInstance().GetSize();
}

class FlashBase::Movie : public MirvoCEGUI::VirtualTexture {
public:
    // The base class is built first and needs the size, so it reads shown before that is moved
    // into film. The field room reads film in turn, so film must stay declared before it.
    Movie(com_ptr<Swivo::IMovie> shown, View parent)
        : VirtualTexture(MakeName(L"Flash"), GetRoom(*shown, parent) * MirvoCEGUIInstance().GetScale()),
          film(std::move(shown)), window(*MirvoCEGUI::CreateWindowFromLookNFeel(L"VirtualTexture/Template")),
          room(GetRoom(*film, parent)) {
        Log(Level::Info, L"FlashVritualTexture[%s] SetMovie => Size: %s", GetName(),
            StringUtil::ToWString(film->GetSize()));
        // The larger ratio fills the frame and lets the rest be cut off. A frame of 512 x 600
        // gives 0.5 and 0.78125, so the page becomes 800 x 600 and loses 144 on the left and
        // right.
        if (film->GetSize() == Page && IsFrame(parent)) zoom = std::max(room.x / Page.x, room.y / Page.y);
        else if (film->GetSize() == Page) {
            window.setHorizontalAlignment(CEGUI::HA_CENTRE);
            window.setVerticalAlignment(CEGUI::VA_CENTRE);
            window.setClippedByParent(false);
            window.setPixelAligned(false);
            View(&window).SetSize(room.x, room.y);
        }
        // The destructor of Movie destroys the window, so a parent that goes first must not do it.
        window.setDestroyedByParent(false);
        window.setAlwaysOnTop(true);
        ShowIn(window);
        Hide();
        AttachTo(parent);
    }

    ~Movie() override { MirvoCEGUI::DestroyWindow(&window); }

    void Update(float seconds) override { film->Update(seconds); }

    void DrawContent() override {
        constexpr int PixelView = 4 * 3 + 1;
        Graphics::IRender& render = *MirvoCEGUIInstance().GetSystem().render;
        float scale = MirvoCEGUIInstance().GetScale(), whole = scale * zoom;
        // Half of what the film leaves free on each axis, negative where it sticks out. It is
        // already in texture pixels, so the matrix moves by it after scaling.
        Math::Vector2 rim = (room - film->GetSize() * zoom) * (0.5f * scale);
        render.PushMatrix(PixelView, Math::Scaling({whole, whole, 1}) * Math::Translation({rim.x, rim.y, 0}));
        film->Draw();
        render.PopMatrix(PixelView);
    }

    void AttachTo(View parent) {
        if (parent) parent.Get()->addChild(&window);
    }

    // The library's own functions for this would take the keyboard from a player who is typing.
    void Show() {
        MirvoCEGUI::BringToFront(window);
        window.enable();
        window.setMousePassThroughEnabled(false);
        window.show();
        // Only a movie directly on the screen shuts out all other windows. One inside another
        // window takes just the mouse over its own area.
        if (window.getParent() == GetScreen().Get()) window.getGUIContext().setModalWindow(&window);
    }

    void Release() {
        window.setModalState(false);
        window.setMousePassThroughEnabled(true);
        window.disable();
    }

    void Hide() {
        // A window that was hidden while still modal would go on blocking the others.
        Release();
        window.hide();
    }

    const com_ptr<Swivo::IMovie> film;

private:
    CEGUI::Window& window;
    const Math::Vector2 room;
    float zoom = 1;
};

FlashBase::FlashBase() = default;
FlashBase::~FlashBase() = default;
void FlashBase::Clear() { movies.clear(); }

// Runs over the map itself, so action must not add or remove movies. An unknown number is logged
// and otherwise ignored.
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
    // The new movie is complete before it replaces the old one. When opening fails, the old one
    // stays.
    movies[id] = std::make_unique<Movie>(film, parent);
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
    // A listener may destroy all this.
    std::vector<com_ptr<Swivo::IMovie>> films;
    for (auto& [number, movie] : movies)
        if (id == All || id == number) films.push_back(movie->film);
    // Works on the local list alone, whose references keep the films alive even if the first
    // listener destroys this object and its map.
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

void FlashBase::PlayPassively() {
    // Showing takes the input and releasing gives it back, so the order matters. Playing comes
    // last, when the windows are ready.
    ShowAll();
    ReleaseModal();
    Play();
}

void FlashBase::AttachTo(int id, View parent) {
    ForEach(id, [&](Movie& movie) { movie.AttachTo(parent); });
}

}
