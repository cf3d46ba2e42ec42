/*
 * Brings the client up in one fixed order and then drives it by single steps. The constructor
 * reads the settings, opens the log, prepares the crash report, makes window, graphics, input and
 * sound, and hands itself to the game module last. From then on Step either passes one window
 * message to the module or lets it run a frame. The pair fullScreen and square holds the screen
 * state; CreateGraphicsSystem sets it up and SetScreenState moves between its four combinations,
 * whether F12 or the module asks.
 */
#include "Framework/Application.h"

#include "base/CrashDump.h"
#include "base/ErrorReportInfo.h"
#include "base/Locator.h"
#include "base/cryption/MD5.h"
#include "base/fileio/FileIO.h"
#include "base/net/NetworkSystem.h"
#include "base/serializer/RecordFile.h"
#include "base/xml/Parser.h"
#include "graphics/Adapter.h"
#include "graphics/FrameDriver.h"
#include "platform/canvas/Picture.h"
#include "runtime/audio/IAudio.h"
#include "runtime/config/Config.h"
#include "runtime/config/ConfigFiles.h"
#include "runtime/input/IInputSystem.h"
#include "runtime/resource/Resource.h"

#include <future>
#include <sys/utsname.h>
#include <thread>

namespace Kesk::Vorxen::Framework {

using Config::SystemSettings, Config::UserSettings;

// Feeds the running executable to MD5 in pieces of 64 KB, so its size doesn't matter for memory. A
// read of 0 bytes ends the loop.
static std::string DigestProgram() {
    FileIO::File program(L"/proc/self/exe", FileIO::Mode::Read);
    Cryption::MD5 digest;
    std::array<char, 65536> piece;
    while (size_t size = program.Read(piece.data(), piece.size())) digest.AddData(piece.data(), size);
    return digest.ToHexString();
}

// When a step throws, the members made so far are destroyed, but ~Application doesn't run, because
// the object was never complete.
Application::Application(std::unique_ptr<IModule> game, const std::wstring& configFile) : module(std::move(game)) {
    Log(Level::Trace, L"initializing application");
    const bool settingsHold = LoadConfiguration(configFile);
    // The numbers must follow each other from 1: with path_1 and path_3 set but no path_2, only
    // path_1 is added.
    for (int i = 1; i <= 98; ++i) {
        std::wstring root = Setting(L"resource", Format(L"path_%d", i), L"");
        if (root.empty()) break;
        Resource::ResourceInstance().AddSearchPath(root);
    }
    // Has to come before PrepareLog, which opens the dump and log files for writing: a second
    // client would otherwise empty the files of the first while that one runs. The member keeps
    // the instance until the application is destroyed.
    if (Setting(L"dev", L"CheckMutexDuplication", true)) {
        instance.emplace("Mirvo");
        if (!instance->IsFirst()) throw MutexDuplicatedException(L"$Exception.MutexDuplicated$");
    }
    PrepareLog();
    // LoadConfiguration swallowed the exception of the user's file, so the file goes through the
    // parser once more, now that PrepareLog is done.
    if (!settingsHold) // the log is open now
        FileIO::LoadUserFile(
            UserSettings, [](std::string_view bytes) { return Xml::Parser(bytes, UserSettings).GetRoot().GetLine(); });
    const std::wstring digestFile = PrepareErrorReport();
    // Runs on its own thread until get() below collects the result. If a step in between throws,
    // the future's destructor still waits for that thread to end.
    auto digest = std::async(std::launch::async, DigestProgram); // takes as long as window and graphics
    CreateWindow();
    LogSystemFacts();
    CreateGraphicsSystem();
    Log(Level::Trace, L"creating input system");
    input = Input::CreateInputSystem(*window);
    Log(Level::Trace, L"creating input system completed");
    audio = Audio::CreateAudio();
    // Waits for the thread if it is still reading, and throws here whatever DigestProgram threw
    // there.
    const std::string program = digest.get();
    Log(Level::Info, L"## ClientMD5 ## %s ##", StringUtil::FromUtf8(program));
    // The name is empty when PrepareErrorReport found no report information; the digest then goes
    // to the log alone.
    if (!digestFile.empty()) FileIO::KeepUserFile(digestFile, program);
    // Must stay behind the creation of window, graphics, input and audio: the module receives the
    // application here, and the getters dereference those pointers without a check.
    module->Initialize(*this);
    Log(Level::Trace, L"initializing application completed");
}

Application::~Application() {
    // The module goes while everything it got from the getters still exists. The other members
    // follow in reverse order of declaration, so the frame driver goes before the graphics it was
    // made with, and the window after both.
    module.reset();
    Log(Level::Trace, L"shutting down application");
}

// Gives false when the player's own settings can't be read, of which the log can't tell yet.
bool Application::LoadConfiguration(const std::wstring& configFile) {
    // A file that doesn't exist is no error here: the result is false and nothing is loaded. A
    // file that exists but can't be loaded throws.
    auto load = [](const wchar_t* kind, const std::wstring& file) {
        if (!FileIO::Exists(file)) return false;
        Config::ConfigInstance().Load(file);
        Log(Level::Info, L"%s Loaded: %s", kind, file);
        return true;
    };
    // A custom file that doesn't exist falls through to the two usual ones.
    if (!configFile.empty() && load(L"CustomConfig", configFile)) return true;
    load(L"Default Config File", SystemSettings);
    // Only the user's file may fail without stopping the start. An exception from the custom or
    // the default file leaves the constructor.
    try {
        load(L"User Config File", UserSettings);
    } catch (const Exception&) { return false; }
    return true;
}

void Application::PrepareLog() {
    std::wstring dump = Setting(L"logging", L"dump", L"error.dmp"), log = Setting(L"logging", L"file", L"log.txt");
    try {
        // Opening both files for writing also shows early whether the run folder can be written
        // to. A FileException becomes a RunFolderException, which callers can tell from other
        // failures.
        for (const std::wstring& file : {dump, log}) FileIO::File(file, FileIO::Mode::Write); // empty at first
    } catch (const FileIO::FileException& error) { throw RunFolderException(error.What()); }
    CrashDump::SetDumpFile(dump, Setting(L"logging", L"dumpHistory", false));

    auto& logger = Debugging::LoggerInstance();
    logger.SetLevel(Setting(L"logging", L"limit", 2));
    // The default name log.txt serves the check above and the crash report, but the logger writes
    // a file only when the setting itself exists.
    if (!Config::ConfigInstance().Exists(L"logging", L"file"))
        return Log(Level::Trace, L"debugging file output disabled");
    logger.Open(log);
    logger.SetExceptionLogging(Setting(L"logging", L"ExceptionLogging", false));
}

// What a crash from now on starts, with where its report goes. Gives the file that tells the reporter which program it
// was.
std::wstring Application::PrepareErrorReport() {
    std::wstring reporter = Setting(L"report", L"reporter", L"reporter.exe");
    std::wstring file = Setting(L"report", L"InfoFile", L"ReportInfo.xml");
    // The report information may lie there under its own name or in binary form, with the same
    // path and another extension. If neither exists, no reporter is set.
    std::wstring binary = Locator(file).GetFilePathNoExtension() + Serializer::BinaryExtension;
    if (!Resource::ResourceInstance().Exists(file) && !Resource::ResourceInstance().Exists(binary)) return {};
    ErrorReportLib::Info::ErrorReportInfo info;
    if (!Resource::ResourceInstance().TryRecords(file, [&](Stream& f) { f(L"ErrorReportInfo", info); })) return {};
    // Replaces what the record says with the names from the settings. The defaults here must stay
    // equal to those in PrepareLog, or the report would name files the client doesn't write.
    info.DumpFile = Setting(L"logging", L"dump", L"error.dmp");
    info.Files = {Setting(L"logging", L"file", L"log.txt")};
    if (!CrashDump::SetReporter(reporter, {StringUtil::ToNarrow(ErrorReportLib::Info::MakeCommandLine(info))}))
        Log(Level::Warning, L"can not found error report program : %s", reporter);
    return info.SymbolFile;
}

void Application::CreateWindow() {
    int width = Setting(L"graphics", L"width", 1024), height = Setting(L"graphics", L"height", 768);
    // One bad value replaces both: 5000 x 768 becomes 640 x 400, not 640 x 768.
    if (width < 1 || width > 4096 || height < 1 || height > 4096) {
        width = 640, height = 400;
        Log(Level::Warning, L"invalid width and height of the window, defaulting to w=%d h=%d", width, height);
    }
    window = std::make_unique<Platform::Window>(L"Mirvo", width, height);
    constexpr auto Icon = L"ui2/Icon.png";
    if (!Resource::ResourceInstance().Exists(Icon)) return;
    std::string icon = Resource::ResourceInstance().ReadIfPossible(Icon);
    // A view into the string above, not a copy, so the string has to live until SetIcon has
    // returned.
    std::span bytes = std::as_bytes(std::span(icon));
    if (Platform::ReadPicture(bytes)) window->SetIcon(bytes);
    else Log(Level::Data, L"%s is no picture", Icon);
}

void Application::LogSystemFacts() {
    utsname system{};
    uname(&system);
    Log(Level::Info, L"## OSVersion ## %s # %s ##", StringUtil::FromUtf8(system.release),
        StringUtil::FromUtf8(system.version));

    std::wstring magic; // tells two machines apart without telling their addresses
    // Each byte goes in front of the earlier ones, so the text has the digest's bytes in reverse:
    // 01, ab gives "ab01".
    for (uint8_t byte : Cryption::MD5(Net::NetworkSystem::Instance().GetHostAddress()).GetDigest())
        magic = Format(L"%02x", byte) + magic;
    Log(Level::Info, L"## MagicMD5 ## %s ##", magic);
}

void Application::CreateGraphicsSystem() {
    auto& config = Graphics::Config2::Instance();
    int ordinal = Setting(L"graphics", L"adapter", 0);
    // The exchange gives the log the rejected number while it sets the ordinal to 0: with two
    // adapters, 5 is logged and 0 is used.
    if (ordinal < 0 || ordinal >= config.GetAdapterCount())
        Log(Level::Fallback, L"there is no adapter %d, so the first one draws", std::exchange(ordinal, 0));
    Graphics::Adapter& adapter = config.GetAdapter(ordinal);
    Log(Level::Trace, L"adapter name=%s", adapter.GetIdentifier().Description);
    int width = Setting(L"graphics", L"width", 1024), height = Setting(L"graphics", L"height", 768);
    fullScreen = Setting(L"graphics", L"fullscreen", false);
    adapter.ApplyProfile(Setting(L"graphics", L"profile", 3));
    adapter.SetScreenMode(width, height);
    adapter.SetProperty(L"FullScreen", 0); // the game starts in a square
    window->Place(!fullScreen, width, height);
    graphics = Graphics::CreateGraphics(adapter, *window);
    frameDriver = std::make_unique<Graphics::FrameDriver>(*graphics);
    // Full screen in a square means changing the desktop's mode, not the device's. This is the
    // same state that SetScreenState calls desktopIs.
    if (fullScreen) adapter.SetWindowsScreenMode(width, height);
}

// There are two kinds of full screen, by the device and by the desktop, and at most one is active.
// Leaving a square in full screen, for example, turns deviceIs on and desktopIs off: the device is
// resurrected, the desktop gets its own mode back and the window stays without frame.
void Application::SetScreenState(bool full, bool inSquare) {
    Log(Level::Trace, L"change %s%sState", full ? L"FullScreen" : L"Windowed", inSquare ? L"Square" : L"Stage");
    if (full == fullScreen && inSquare == square) return;
    Graphics::Adapter& adapter = graphics->GetAdapter();
    const Graphics::ScreenMode& mode = adapter.GetActiveScreenMode();
    // All four flags are worked out before the members change, since two of them describe the old
    // state.
    bool deviceWas = fullScreen && !square, deviceIs = full && !inSquare;
    bool desktopWas = fullScreen && square, desktopIs = full && inSquare;
    fullScreen = full, square = inSquare;

    // Switching between window and full screen inside a square leaves both flags false, so the
    // device isn't resurrected for it.
    if (deviceWas != deviceIs) {
        adapter.SetProperty(L"FullScreen", deviceIs);
        graphics->Resurrect();
    }
    if (desktopIs) adapter.SetWindowsScreenMode(mode.width, mode.height);
    else if (desktopWas) adapter.SetOriginalWindowsScreenMode();
    window->Place(!full, mode.width, mode.height);
}

void Application::MainLoop() {
    Log(Level::Trace, L"starting mainloop");
    while (Step()) {}
}

// Waiting messages go before frames, one in each call. After a button is released the next call
// doesn't look for messages at all: it runs a frame and clears hasClicked, and the call after that
// looks again. WM_QUIT ends the loop without reaching the module.
bool Application::Step() {
    // After a click a frame comes first: the next click may be for what that shows.
    auto message = hasClicked ? std::nullopt : window->PeekMessage();
    hasClicked = message && (message->message == WM_LBUTTONUP || message->message == WM_RBUTTONUP);
    if (!message) {
        module->Run();
        HoldFrame();
    } else if (message->message != WM_QUIT) OnMessage(*message);
    return !message || message->message != WM_QUIT;
}

// For drivers that don't wait for the screen. Slightly too fast, so that the others set the pace themselves.
void Application::HoldFrame() {
    const Graphics::Adapter& adapter = graphics->GetAdapter();
    if (!adapter.GetProperty(L"LockToRefreshRate")) return;
    int rate = adapter.GetOriginalWindowsScreenMode().refreshRate;
    // At 60 Hz this waits until 16166 microseconds after the last frame, where the screen takes
    // about 16667. A rate of 0 or 1 names no real frequency and counts as 60. A time already past
    // doesn't wait.
    std::this_thread::sleep_until(lastFrame + std::chrono::microseconds(970'000 / (rate > 1 ? rate : 60)));
    // Taken after the sleep, not computed from the planned time, so a slow frame isn't made up for
    // by a burst of fast ones.
    lastFrame = std::chrono::steady_clock::now();
}

void Application::OnMessage(const Platform::Message& message) {
    constexpr int64_t F12Pressed = 0x00580001; // once, not by repetition
    if (message.message == WM_KEYDOWN && message.lParam == F12Pressed) SetScreenState(!fullScreen, square);
    // The module sees F12 as well, after the switch. By returning true for WM_CLOSE it can keep
    // the client from quitting.
    bool handled = module->OnMessage(message);
    if (message.message == WM_CLOSE && !handled) window->PostQuitMessage();
}

}
