/*
 * Runs CEGUI inside the program: it gives the library files, a log, fonts, time, input and a
 * renderer, and keeps boxes, fades and virtual textures in step with its windows. One WidgetSystem
 * does the work, and the free functions and VirtualTexture reach it through its static pointer.
 * Update passes the time on and frees destroyed windows; OnRenderQueue queues the visible
 * textures' contents and then the widgets that show them. Sizes are in units of a space of at
 * least 1024 x 768, which FitToPicture matches to the back buffer.
 */
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include "base/fileio/DamagedFile.h"
#include "graphics/IGraphics.h"
#include "graphics/IRasterizer.h"
#include "graphics/IRender.h"
#include "platform/window/Window.h"
#include "runtime/audio/IAudio.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"
#include "visuals/mirvocegui/Backdrop.h"
#include "visuals/mirvocegui/Fades.h"
#include "visuals/mirvocegui/FrameImage.h"
#include "visuals/mirvocegui/GuiRenderer.h"
#include "visuals/mirvocegui/Label.h"
#include "visuals/mirvocegui/Letters.h"
#include "visuals/mirvocegui/MessageBoxManager.h"
#include "visuals/mirvocegui/RowBox.h"
#include "visuals/mirvocegui/TabControl2.h"
#include "visuals/mirvocegui/Text.h"
#include "visuals/mirvocegui/ValidatedEditbox.h"
#include "visuals/mirvocegui/VirtualTexture.h"
#include "visuals/mirvocegui/WidgetInput.h"

#include <CEGUI/CEGUI.h>

#include <filesystem>
#include <set>

namespace Kesk::Vorxen::MirvoCEGUI {

namespace {

constexpr float Width = 1024, Height = 768;

// The base class registers this object as the library's logger, and that happens before
// System::create, so the library makes none of its own.
class LogBridge final : public CEGUI::Logger {
public:
    void logEvent(const CEGUI::String& message, CEGUI::LoggingLevel level) override {
        // Every item list ends its pane twice; the library notices and goes on.
        bool isKnown = message.find("Attempt to delete Window that does not exist") != CEGUI::String::npos;
        // Graver levels have lower numbers, so errors pass as well. The text goes in as an
        // argument, so a percent sign in it isn't read as a format.
        if (level <= CEGUI::Warnings && !isKnown) Log(Level::Warning, L"%s", CEGUIStringToWide(message));
    }
    void setLogFilename(const CEGUI::String&, bool) override {}
};

// Files come from the data roots.
class ResourceBridge final : public CEGUI::ResourceProvider {
public:
    static inline std::wstring latest; // the library's errors don't name their file

    void loadRawDataContainer(
        const CEGUI::String& file, CEGUI::RawDataContainer& data, const CEGUI::String& group) override {
        // The name is kept before the read and stays after it, so LoadScheme can tell which file
        // was asked for last when parsing fails. Group and file are joined as they are, which is
        // why the groups end with a slash.
        std::string bytes = Resource::ResourceInstance().Read(latest = CEGUIStringToWide(group + file));
        // Comes from the library's allocator because release() gives it back there; from setData
        // on the container owns it.
        auto* copy = CEGUI_NEW_ARRAY_PT(CEGUI::uint8, bytes.size(), CEGUI::RawDataContainer);
        std::ranges::copy(bytes, copy);
        data.setData(copy);
        data.setSize(bytes.size());
    }

    void unloadRawDataContainer(CEGUI::RawDataContainer& data) override { data.release(); }

    // Library calls that load whatever a group holds find nothing here: a file must be asked for
    // by its name.
    size_t getResourceGroupFileNames(std::vector<CEGUI::String>&, const CEGUI::String&, const CEGUI::String&) override {
        return 0;
    }
};

// MakeRoot takes the first entry as the default font, so that one must stay in front. The number
// in a name isn't always the size: White12Font has 12.5 pixels.
constexpr struct {
    const char* name;
    float pixels;
    const char* file;
} Fonts[] = {
    // Nanum Barun stays in shape when it is hinted; at just 12 pixels that cuts the lower ends of "g" and "p".
    {"White12BoldFont", 12.5f, "NanumBarunGothicBold.ttf"}, // the default
    {"White10BoldFont", 10, "NanumBarunGothicBold.ttf"},
    {"White11BoldFont", 11, "NanumBarunGothicBold.ttf"},
    {"White11OutlineFont", 11, "NanumBarunGothicBold.ttf"},
    {"White12Font", 12.5f, "NanumBarunGothic.ttf"},
    {"White12OutlineFont", 12.5f, "NanumBarunGothicBold.ttf"},
    {"White13BoldFont", 13, "NanumBarunGothicBold.ttf"},
    {"White14BoldFont", 14, "NanumBarunGothicBold.ttf"},
    {"White17BoldFont", 17, "NanumBarunGothicBold.ttf"},
    {"White36BoldFont", 36, "NanumBarunGothicBold.ttf"},
    {"Number9Font", 9, "DejaVuSans-Bold.ttf"},
    {"Number10Font", 10, "DejaVuSans-Bold.ttf"},
    {"Number12Font", 12, "DejaVuSans-Bold.ttf"},
};

}

class WidgetSystem final : public IMirvoCEGUI,
                           public ReferenceCounted,
                           Graphics::IRasterizer::IQueueListener,
                           Graphics::IGraphics::IDeviceListener {
public:
    explicit WidgetSystem(Framework::System& system)
        : system(system), renderer(system.graphics->GetDevice(), CEGUI::Sizef(Width, Height)) {
        // Set first, so that MirvoCEGUIInstance works while the rest of the constructor runs.
        instance = this;
        StartLibrary();
        Context().setMouseButtonMultiClickTimeout(0.5f); // as on a desktop; slow frames take a part of it
        // Before any window is made, so that the root and all that follow get their text parsing
        // switched off. The scheme comes before the root, whose context names a cursor picture
        // from it.
        ListenToWindows();
        LoadScheme(L"Mirvo");
        MakeRoot();
        // Better no start than a game that can't tell the player anything.
        int box = boxes.Show({});
        if (!boxes.IsShown(box)) throw FileIO::DamagedFileException(L"ui2/Layouts/MessageBox.layout");
        boxes.Hide(box);
        FitToPicture();
        // The listeners come last, so no callback meets a system that is half built.
        system.graphics->GetRasterizer().AddQueueListener(this);
        system.graphics->AddDeviceListener(this);
    }

    // Callbacks stop first. Boxes and fades go while their windows still exist, and the library
    // goes while its renderer, logger and provider, which are members, still stand. The instance
    // is cleared last; a VirtualTexture that lives longer sees the null and leaves the system
    // alone.
    ~WidgetSystem() override {
        system.graphics->RemoveDeviceListener(this);
        system.graphics->GetRasterizer().RemoveQueueListener(this);
        boxes.HideAll();
        fades.RemoveAll();
        CEGUI::System::destroy();
        instance = nullptr;
    }

    void Update(float seconds) override {
        // The library has two clocks: this one steps its animations, the context's one serves
        // windows, tooltips and repeated clicks.
        CEGUI::System::getSingleton().injectTimePulse(seconds);
        Context().injectTimePulse(seconds);
        fades.Update(seconds);
        boxes.Update(seconds);
        input.PassTime(seconds);
        input.FollowField(system.graphics->GetWindow(), GetScale());
        // One may end others.
        for (VirtualTexture* texture : std::set(textures))
            if (textures.contains(texture)) texture->Update(seconds);
        // A destroyed window only goes into a pool and is freed here, after the frame's handlers
        // have run. That is why a handler may destroy the very window that called it.
        CEGUI::WindowManager::getSingleton().cleanDeadPool();
    }

    bool OnMessage(const Platform::Message& message) override {
        if (message.message == WM_PAINT) renderer.OnDeviceReset(); // some drivers lose pictures while a laptop sleeps
        // A window may have come in front since the last frame; the boxes take the input back
        // before this message is handed out.
        boxes.KeepInFront();
        return input.OnMessage(message, GetScale());
    }

    Framework::System& GetSystem() override { return system; }
    MessageBoxManager& GetMessageBoxManager() override { return boxes; }
    CEGUI::Window& GetRoot() override { return *root; }
    float GetScale() const override { return renderer.scale; }
    // Inside DrawContent one unit is one pixel of the texture, whatever the scale of the picture.
    float GetDrawingScale() const override { return drawsTexture ? 1 : GetScale(); }
    Math::Vector2 GetSize() const override {
        return {renderer.getDisplaySize().d_width, renderer.getDisplaySize().d_height};
    }
    const Event& GetEvent() const override { return input.GetEvent(); }
    ScreenEvents& GetScreenEvents() override { return input.screen; }

    void Add(VirtualTexture& texture) { textures.insert(&texture); }
    // Takes things apart from the user down: the window drops the picture, then the image goes
    // that points to the texture, then the texture's name in the renderer.
    void Remove(VirtualTexture& texture) {
        textures.erase(&texture);
        if (texture.window) texture.window->setProperty("Image", "");
        CEGUI::ImageManager::getSingleton().destroy(ToCegui(texture.name));
        renderer.destroyTexture(ToCegui(texture.name));
    }

    // Lets widgets name the texture as a picture.
    void Define(VirtualTexture& texture) {
        Graphics::ITexture::Info info{.width = int(texture.size.x), .height = int(texture.size.y), .mipLevels = 1};
        info.usage = Graphics::ITexture::Usage::RenderTarget;
        texture.texture = system.graphics->CreateTexture(info);
        CEGUI::String name = ToCegui(texture.name);
        renderer.ShowTexture(name, &texture.texture->GetD3DTexture());
        auto& images = CEGUI::ImageManager::getSingleton();
        // On a change of size the existing image is kept and pointed to the new texture, so
        // windows that show it need not be told.
        auto& image = static_cast<CEGUI::BasicImage&>(
            images.isDefined(name) ? images.get(name) : images.create("BasicImage", name));
        image.setTexture(&renderer.getTexture(name));
        image.setArea(CEGUI::Rectf(0, 0, texture.size.x, texture.size.y));
    }

    static inline WidgetSystem* instance = nullptr;

    Fades fades;

private:
    static CEGUI::GUIContext& Context() { return CEGUI::System::getSingleton().getDefaultGUIContext(); }

    void StartLibrary() {
        CEGUI::Exception::setStdErrEnabled(false); // the log has them
        CEGUI::System::create(renderer, &provider, nullptr, nullptr, nullptr, "", "");
        CEGUI::ImageManager::setImagesetDefaultResourceGroup("ui2/");
        CEGUI::Scheme::setDefaultResourceGroup("ui2/");
        CEGUI::WidgetLookManager::setDefaultResourceGroup("ui2/");
        CEGUI::WindowManager::setDefaultResourceGroup("ui2/Layouts/");
        CEGUI::ImageManager::getSingleton().addImageType<FrameImage>("Frame");
        CEGUI::WindowFactoryManager::addWindowType<ValidatedEditbox>();
        CEGUI::WindowFactoryManager::addWindowType<Label>();
        CEGUI::WindowFactoryManager::addWindowType<Backdrop>();
        CEGUI::WindowFactoryManager::addWindowType<TextRow>();
        CEGUI::WindowFactoryManager::addWindowType<Widgets::RowBox>();
        CEGUI::WindowFactoryManager::addWindowType<Widgets::TabControl2>();
        // The type outlasts the system, and comes back by itself with the next one.
        if (!CEGUI::WindowRendererManager::getSingleton().isFactoryPresent(OutlinedText::TypeName))
            CEGUI::WindowRendererManager::addWindowRendererType<OutlinedText>();
        for (auto [name, pixels, file] : Fonts) letters.AddFont(name, pixels, file);
    }

    void ListenToWindows() {
        // Names and chats must never be read as markup.
        auto& windows = CEGUI::WindowManager::getSingleton();
        windows.subscribeEvent(CEGUI::WindowManager::EventWindowCreated, [](const CEGUI::EventArgs& event) {
            static_cast<const CEGUI::WindowEventArgs&>(event).window->setTextParsingEnabled(false);
            return true;
        });
        // Fades, input and textures hold plain pointers to windows and must drop them here, before
        // the pool is cleaned. A texture outlives its window and is merely no longer drawn.
        windows.subscribeEvent(CEGUI::WindowManager::EventWindowDestroyed, [this](const CEGUI::EventArgs& event) {
            CEGUI::Window* window = static_cast<const CEGUI::WindowEventArgs&>(event).window;
            fades.Remove(*window);
            input.Forget(*window);
            for (VirtualTexture* texture : textures)
                if (texture->window == window) texture->window = nullptr;
            return true;
        });
        // One global subscription serves all push buttons. Returning false doesn't mark the click
        // as handled.
        CEGUI::GlobalEventSet::getSingleton().subscribeEvent("PushButton/Clicked", [this](const CEGUI::EventArgs&) {
            if (system.audio) system.audio->Play(L"UISound", L"Button_Click");
            return false;
        });
    }

    void MakeRoot() {
        root = CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow", "MainRoot");
        // The root covers the whole space; without this it would take every click that hits no
        // widget.
        root->setMousePassThroughEnabled(true);
        CEGUI::GUIContext& context = Context();
        context.setRootWindow(root);
        context.setDefaultFont(Fonts[0].name);
        context.setDefaultTooltipType("CEGUI/CustomTooltip");
        // The window draws its own cursor, but tips keep clear of this one.
        context.getMouseCursor().setDefaultImage("Mirvo/cursor-normal");
        context.getMouseCursor().hide();
    }

    // A Direct3D 9 device gets a new picture size by a reset, so the fit is checked here. The
    // renderer is told even if the size stayed the same.
    void OnDeviceReset(bool) override {
        FitToPicture();
        renderer.OnDeviceReset();
    }

    void FitToPicture() {
        Graphics::ITexture::Info picture = system.graphics->GetBackBufferInfo();
        // The tighter side decides. 1920 x 1080 gives min(1.875, 1.40625) = 1.40625 and a space of
        // about 1365 x 768 units; 1024 x 1280 gives 1 and 1024 x 1280.
        const float scale = std::min(float(picture.width) / Width, float(picture.height) / Height);
        const CEGUI::Sizef size(float(picture.width) / scale, float(picture.height) / scale);
        // Both must be compared: from 1024 x 768 to 2048 x 1536 the size in units stays the same
        // while the scale goes from 1 to 2.
        if (std::exchange(renderer.scale, scale) == scale && size == renderer.getDisplaySize()) return;
        CEGUI::System::getSingleton().notifyDisplaySizeChanged(size);
        root->notifyScreenAreaChanged(); // which is the same in units, but not in pixels
        // Told last, so that listeners find the new size and scale.
        input.screen.resized();
    }

    void OnRenderQueue() override {
        boxes.KeepInFront();
        input.screen.drawing();
        for (VirtualTexture* texture : textures) {
            // A window under a hidden parent counts as hidden too.
            if (!texture->window || !texture->window->isEffectiveVisible()) continue;
            system.render->BeginSubQueue(texture->texture, {.layer = Graphics::Layer::Textures});
            // Cleared to transparent, so that what DrawContent leaves out lets the background
            // through.
            system.render->QueueClear({}, {.color = Math::Vector4{}});
            drawsTexture = true;
            texture->DrawContent();
            drawsTexture = false;
            system.render->EndSubQueue();
        }
        // Each name is bound to its Direct3D texture again right before the widgets are drawn, for
        // hidden textures as well.
        system.render->QueueDrawing({.layer = Graphics::Layer::Widgets}, [this](IDirect3DDevice9&) {
            for (VirtualTexture* texture : textures)
                renderer.ShowTexture(ToCegui(texture->name), &texture->texture->GetD3DTexture());
            renderer.DrawWidgets();
        });
    }

    Framework::System& system;
    LogBridge log;
    ResourceBridge provider;
    GuiRenderer renderer;
    // Holds on to the renderer, so it must be declared after it.
    Letters letters{renderer};
    CEGUI::Window* root = nullptr;
    MessageBoxManager boxes;
    // Not owned: a texture enters itself in its constructor and leaves in its destructor.
    std::set<VirtualTexture*> textures;
    WidgetInput input{system};
    bool drawsTexture = false;
};

com_ptr<IMirvoCEGUI> CreateMirvoCEGUI(Framework::System& system) {
    return com_ptr<IMirvoCEGUI>(new WidgetSystem(system));
}

IMirvoCEGUI& MirvoCEGUIInstance() { return *WidgetSystem::instance; }

// Loads aren't counted: a second one does nothing, and a single UnloadScheme ends them both.
void LoadScheme(const std::wstring& name) try {
    if (!CEGUI::SchemeManager::getSingleton().isDefined(ToCegui(name)))
        CEGUI::SchemeManager::getSingleton().createFromFile(ToCegui(name + L".scheme"));
} catch (const CEGUI::Exception& error) {
    // A scheme pulls in further files, so the one at fault may be an imageset; the file read last
    // is named beside the scheme.
    throw Fail<FileIO::DamagedFileException>(
        L"scheme %s, at %s: %s", name, ResourceBridge::latest, CEGUIStringToWide(error.getMessage()));
}

void UnloadScheme(const std::wstring& name) {
    auto& schemes = CEGUI::SchemeManager::getSingleton();
    if (!schemes.isDefined(ToCegui(name))) return;
    // The library would keep the pictures. An imageset is called like its file.
    for (auto set = schemes.get(ToCegui(name)).getXMLImagesets(); !set.isAtEnd(); ++set)
        CEGUI::ImageManager::getSingleton().destroyImageCollection(
            std::filesystem::path((*set).filename.c_str()).stem().c_str());
    // Comes after the loop, which walks a list that belongs to the scheme. For an imageset file
    // "Stage.imageset" the loop destroys the collection "Stage".
    schemes.destroy(ToCegui(name));
}

void StartFadeIn(CEGUI::Window& window, float seconds, std::function<void(bool)> finished) {
    WidgetSystem::instance->fades.Start(window, seconds, true, std::move(finished));
}

void StartFadeOut(CEGUI::Window& window, float seconds, std::function<void(bool)> finished) {
    WidgetSystem::instance->fades.Start(window, seconds, false, std::move(finished));
}

void RemoveFade(CEGUI::Window& window) { WidgetSystem::instance->fades.Remove(window); }
void RemoveAllFadeElements() { WidgetSystem::instance->fades.RemoveAll(); }

VirtualTexture::VirtualTexture(const std::wstring& name, Math::Vector2 size) : name(name) {
    Log(Level::Trace, L"AddVirtualtexture: %s", name);
    WidgetSystem::instance->Add(*this);
    SetSize(size);
}

VirtualTexture::~VirtualTexture() {
    Log(Level::Trace, L"RemoveVirtualtexture: %s", name);
    if (WidgetSystem::instance) WidgetSystem::instance->Remove(*this);
}

// All bases share one counter: L"Map" and then L"Movie" give VT_Map_0 and VT_Movie_1.
std::wstring VirtualTexture::MakeName(const std::wstring& base) {
    static int count = 0;
    return Format(L"VT_%s_%d", base, count++);
}

void VirtualTexture::SetSize(Math::Vector2 wanted) {
    // Textures need whole sizes of at least 1: 0.3 x 99.6 becomes 1 x 100.
    wanted = {std::max(1.0f, std::round(wanted.x)), std::max(1.0f, std::round(wanted.y))};
    // The first call, from the constructor, has no texture yet and always goes on to make one.
    if (texture && wanted == size) return;
    size = wanted;
    WidgetSystem::instance->Define(*this);
}

void VirtualTexture::ShowIn(CEGUI::Window& shown) {
    // The former window would otherwise go on showing the picture, though only the new one decides
    // whether it is drawn.
    if (window) window->setProperty("Image", "");
    window = &shown;
    shown.setProperty("Image", ToCegui(name));
}

}
