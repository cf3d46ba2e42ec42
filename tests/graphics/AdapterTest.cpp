/*
 * Checks how an Adapter judges a graphics card and picks its settings, without real hardware. A
 * Card answers the Direct3D questions from fields that a test can change, and Cards.xml supplies
 * limits, profiles and refusals. Both have to be ready before the Adapter is built, since its
 * constructor already reads them. The tests then ask for properties, choose screen modes, or
 * create a Device and look at the parameters it asked for.
 */
#include "graphics/Adapter.h"
#include "graphics/implementation/direct3d9/Device.h"
#include "platform/device/IDirect3DDevice9.h"
#include "platform/window/Window.h"
#include "runtime/config/Config.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Graphics {

using Tests::LogLines;

namespace {

// Plays a capable card with Direct3D 9. It agrees to every format and device type, but it never
// creates a device: CreateDevice notes the parameters and returns null.
struct Card : IDirect3D9 {
    D3DADAPTER_IDENTIFIER9 identifier{
        .Description = L"Card", .DriverVersion = ParseVersion(L"6.14.10.5999"), .VendorId = 0x10DE, .DeviceId = 0x1234};
    std::map<D3DFORMAT, std::vector<D3DDISPLAYMODE>> modes;
    // Setting all bits claims each capability of that group, so a test takes away the one it is
    // about. The pure device flag is absent and has to be added.
    D3DCAPS9 caps{.DevCaps = D3DDEVCAPS_HWTRANSFORMANDLIGHT,
        .PrimitiveMiscCaps = ~0u,
        .TextureFilterCaps = ~0u,
        .TextureOpCaps = AllTextureOperations,
        .StencilCaps = ~0u,
        .SrcBlendCaps = ~0u,
        .DestBlendCaps = ~0u,
        .AlphaCmpCaps = ~0u,
        .ZCmpCaps = ~0u,
        .MaxTextureWidth = 2048,
        .MaxTextureHeight = 2048,
        .MaxSimultaneousTextures = 8,
        .MaxTextureBlendStages = 8,
        .PixelShaderVersion = PixelShaderVersion(2, 0)};

    // The highest multisample type that is accepted. At 0 the card refuses type 1 and above.
    int mostSamples = 0;
    std::vector<D3DPRESENT_PARAMETERS> asked;

    D3DADAPTER_IDENTIFIER9 GetAdapterIdentifier() override { return identifier; }
    D3DDISPLAYMODE GetAdapterDisplayMode() override { return {}; }
    // A format without modes gets an empty list from operator[].
    std::vector<D3DDISPLAYMODE> GetAdapterModes(D3DFORMAT format) override { return modes[format]; }
    bool CheckDeviceType(D3DFORMAT, D3DFORMAT, bool) override { return true; }
    bool CheckDeviceFormat(D3DFORMAT, D3DFORMAT) override { return true; }
    bool CheckDeviceMultiSampleType(D3DFORMAT, bool, int type) override { return type <= mostSamples; }
    D3DCAPS9 GetDeviceCaps() override { return caps; }
    com_ptr<IDirect3DDevice9> CreateDevice(Platform::Window&, D3DPRESENT_PARAMETERS& present) override {
        asked.push_back(present);
        return {};
    }

    void AddMode(D3DFORMAT format, int width, int height, int rate) {
        modes[format].push_back({width, height, rate, format});
    }
};

}

class AdapterTest : public testing::Test {
protected:
    void WriteCards(const std::string& text) {
        Tests::WriteFile(folder.path / "Cards.xml", "<cards>" + text + "</cards>");
    }

    // Every test starts with a database that is present but empty.
    AdapterTest() { WriteCards(""); }

    Tests::TemporaryFolder folder;
    com_ptr<Card> card = MakeCounted<Card>();
};

TEST_F(AdapterTest, DetectsWhatTheCardCanDo) {
    // Only the properties named in a case are compared. The values worth knowing: vertex
    // processing is 2 with hardware transform, 3 on a pure device and 0 without either, and a lack
    // of pixel shaders also brings it to 0. A texture limit of 2048 by 512 counts as 512, the
    // smaller side. Losing the multiply-add operation costs the basic set, while losing the blend
    // operation does not.
    struct {
        const char* name;
        void (*change)(D3DCAPS9& caps);
        std::map<std::wstring, int> expected;
    } cases[] = {
        {"a good card", [](D3DCAPS9&) {},
            {{L"RenderingPath", 2}, {L"VertexProcessing", 2}, {L"BasicSet", 1}, {L"Glow", 1},
                {L"HardwareSkinning", 1}}},
        {"pure device", [](D3DCAPS9& caps) { caps.DevCaps |= D3DDEVCAPS_PUREDEVICE; }, {{L"VertexProcessing", 3}}},
        {"no hardware transform", [](D3DCAPS9& caps) { caps.DevCaps = 0; }, {{L"VertexProcessing", 0}}},
        {"no shaders", [](D3DCAPS9& caps) { caps.PixelShaderVersion = 0; },
            {{L"RenderingPath", 0}, {L"VertexProcessing", 0}, {L"Glow", 0}, {L"BillboardShadowQuality", 2}}},
        {"small textures", [](D3DCAPS9& caps) { caps.MaxTextureHeight = 512; },
            {{L"MaxTextureWidth", 512}, {L"BasicSet", 0}}},
        {"a missing operation", [](D3DCAPS9& caps) { caps.TextureOpCaps &= ~D3DTEXOPCAPS_MULTIPLYADD; },
            {{L"NoMultiplyAdd", 1}, {L"BasicSet", 0}}},
        {"a capability that may be missing", [](D3DCAPS9& caps) { caps.PrimitiveMiscCaps &= ~D3DPMISCCAPS_BLENDOP; },
            {{L"BasicSet", 1}}},
    };
    for (const auto& [name, change, expected] : cases) {
        SCOPED_TRACE(name);
        // A new card for each case, so that the changes do not add up.
        auto other = MakeCounted<Card>();
        change(other->caps);
        Adapter adapter(other);
        for (const auto& [property, value] : expected) EXPECT_EQ(adapter.GetDeviceProperty(property), value);
    }
}

// The Device value is the upper limit, 3 here. Below it, a chosen value or a profile replaces the
// recommended one. Profile 3 asks for 9 and gets 3, profile 1 gives the 1 of Low, and profile 2,
// which the file does not describe, falls back to the recommended 2. An unknown ordinal is logged
// and ends at 3, like profile 3.
TEST_F(AdapterTest, LimitsAValueToWhatTheDeviceCan) {
    WriteCards(
        R"(<General><Device Quality="3"/><Recommended Quality="2"/><Low Quality="1"/><High Quality="9"/></General>)");
    Adapter adapter(card);
    auto get = [&] { return adapter.GetProperty(L"Quality"); };
    EXPECT_EQ(get(), 2) << "recommended";
    adapter.SetProperty(L"Quality", 0);
    EXPECT_EQ(get(), 0) << "chosen";
    adapter.ApplyProfile(3);
    EXPECT_EQ(get(), 3) << "more than possible";
    adapter.ApplyProfile(1);
    EXPECT_EQ(get(), 1);
    adapter.ApplyProfile(2);
    EXPECT_EQ(get(), 2) << "nothing is left of the former profile";
    LogLines log;
    adapter.ApplyProfile(7);
    EXPECT_EQ(get(), 3);
    EXPECT_EQ(log.Count(L"invalid profile ordinal=7"), 1);

    // Setting an unknown property does not create it: reading it still throws, unless the caller
    // brings a default.
    adapter.SetProperty(L"Unknown", 1);
    EXPECT_THROW(adapter.GetProperty(L"Unknown"), Exception);
    EXPECT_EQ(adapter.GetPropertyOr(L"Unknown", 5), 5);
}

// Profile 0 is the custom one. The value in CustomProfile.xml takes precedence over the Custom
// entry of Cards.xml.
TEST_F(AdapterTest, ReadsTheCustomProfile) {
    WriteCards(R"(<General><Device Quality="3"/><Custom Quality="1"/></General>)");
    Tests::WriteFile(folder.path / "CustomProfile.xml", R"(<cards><General><Custom Quality="2"/></General></cards>)");
    Adapter adapter(card);
    adapter.ApplyProfile(0);
    EXPECT_EQ(adapter.GetProperty(L"Quality"), 2);
}

TEST_F(AdapterTest, FindsTheCardsGroupInTheDatabase) {
    // Ids may be hexadecimal or decimal: 4660 is 0x1234, the device of the card. One matching Card
    // among several is enough. This string hides the fixture's card, hence this->card below.
    const std::string card = R"(<Vendor ID="0x10DE"/><Card ID="1"/><Card ID="4660"/>)";
    struct {
        std::string groups;
        int quality;
        // The message Validate is expected to throw, or null where it accepts the card.
        const wchar_t* refusal;
    } cases[] = {
        {"<Group>" + card + R"(<Profile><Device Quality="5"/></Profile></Group>)", 5, nullptr},
        {R"(<Group><Vendor ID="4318"/><Profile><Device Quality="5"/></Profile></Group>)", 1, nullptr},
        {"<Group>" + card + R"(<Profile><Device Quality="5"/></Profile></Group><Group>)" + card +
                R"(<Profile><Device Quality="6"/></Profile></Group>)",
            5, nullptr},
        {"<Group>" + card + R"(<Profile DriverFunc="2" Driver="6.14.10.6000" Failed="1" Message="old"/></Group>)", 1,
            L"old"},
        {"<Group>" + card + R"(<Profile DriverFunc="7" Driver="6.14.10.6000" Failed="1" Message="old"/></Group>)", 1,
            nullptr},
        {"<Group>" + card + R"(<Profile DriverFunc="7" Driver="6.14" Failed="1" Message="new"/></Group>)", 1, L"new"},
        {"<Group>" + card + R"(<Notice OSFunc="4" OS="0" Failed="2" Message="card"/></Group>)", 1, nullptr},
        {"<Group>" + card + R"(<Notice Failed="2" Message="card"/></Group>)", 1, L"card"},
        {"<Group>" + card + R"(<Notice Failed="3" Message="card"/></Group>)", 1, nullptr},
        {"<Group>" + card + R"(<Notice DriverFunc="9" Failed="2" Message="card"/></Group>)", 1, nullptr},
    };
    // A vendor without a matching Card does not select a group, and the first of two matching
    // groups wins. The card's driver is 6.14.10.5999: DriverFunc 2 holds against 6.14.10.6000,
    // while 7 does not, but 7 holds against the shorter 6.14. A Notice without a condition
    // applies, though it refuses the card with Failed 2 and not with 3.
    for (const auto& [groups, quality, refusal] : cases) {
        SCOPED_TRACE(groups);
        WriteCards(R"(<General><Device Quality="1"/></General>)" + groups);
        Adapter adapter(this->card);
        EXPECT_EQ(adapter.GetProperty(L"Quality"), quality);
        try {
            adapter.Validate();
            // Reached when nothing was thrown. A throw where null is expected fails in the
            // comparison below.
            EXPECT_EQ(refusal, nullptr);
        } catch (const InitializationFailedException& error) { EXPECT_STREQ(error.What(), refusal); }
    }
    // A recommended property needs a Device value to limit it. Without one the constructor throws.
    WriteCards(R"(<General><Recommended Missing="1"/></General>)");
    EXPECT_THROW(Adapter{this->card}, Exception);
}

TEST_F(AdapterTest, ChoosesAScreenMode) {
    card->AddMode(D3DFMT_R5G6B5, 800, 600, 60);
    card->AddMode(D3DFMT_R5G6B5, 1024, 768, 60);
    for (int rate : {60, 75, 85}) card->AddMode(D3DFMT_X8R8G8B8, 1024, 768, rate);
    Adapter adapter(card);
    EXPECT_EQ(adapter.GetDeviceProperty(L"MaxResolution"), 1024);
    // The three refresh rates of 1024 by 768 in 32 bits make one mode, next to the two in 16 bits.
    ASSERT_EQ(adapter.GetScreenModes().size(), 3u);

    adapter.SetScreenMode(1024, 768);
    // This size exists in both depths, and 32 bits are preferred until BitDepth asks for 16.
    EXPECT_FALSE(adapter.GetActiveScreenMode().is16Bit);
    EXPECT_EQ(adapter.GetActiveScreenMode().refreshRates, (std::vector{60, 75, 85}));
    EXPECT_EQ(adapter.GetActiveScreenMode().GetMaxRefreshRate(), 85);

    LogLines log;
    adapter.SetScreenMode(800, 600);
    EXPECT_TRUE(adapter.GetActiveScreenMode().is16Bit);
    EXPECT_EQ(log.Count(L"falling back to the 16-bit"), 1);
    adapter.SetProperty(L"BitDepth", 16);
    adapter.SetScreenMode(1024, 768);
    EXPECT_TRUE(adapter.GetActiveScreenMode().is16Bit);
    card->AddMode(D3DFMT_X8R8G8B8, 1280, 720, 60);
    Adapter wide(card);
    // The wish for 16 bits gives way where a size exists in 32 bits only. A size in neither depth
    // throws.
    wide.SetProperty(L"BitDepth", 16);
    wide.SetScreenMode(1280, 720);
    EXPECT_FALSE(wide.GetActiveScreenMode().is16Bit);
    EXPECT_THROW(adapter.SetScreenMode(1600, 1200), UnsupportedScreenModeException);

    // No mode has been set on this adapter, so there is no active one to return.
    EXPECT_THROW(Adapter(MakeCounted<Card>()).GetActiveScreenMode(), Exception);
}

// The card turns down both attempts, so creating the Device fails in the end, but the two sets of
// parameters remain to be compared: first the whole screen, then a window.
TEST_F(AdapterTest, TriesAWindowWhereTheWholeScreenIsRefused) {
    card->AddMode(D3DFMT_X8R8G8B8, 1024, 768, 60);
    Adapter adapter(card);
    adapter.SetScreenMode(1024, 768);
    card->mostSamples = 4;
    // More than the card can do, so 4 samples are asked for.
    adapter.SetProperty(L"FSAALevel", 5);
    adapter.SetProperty(L"LockToRefreshRate", 1);
    Platform::Window window(L"", 64, 48);
    EXPECT_THROW(Device(adapter, window), InitializationFailedException);
    ASSERT_EQ(card->asked.size(), 2u);
    for (bool windowed : {false, true}) {
        const D3DPRESENT_PARAMETERS& asked = card->asked[windowed];
        EXPECT_EQ(asked.Windowed, windowed);
        EXPECT_EQ(std::pair(asked.BackBufferWidth, asked.BackBufferHeight),
            windowed ? std::pair(0, 0) : std::pair(1024, 768));
        EXPECT_EQ(asked.BackBufferFormat, D3DFMT_A8R8G8B8);
        EXPECT_EQ(asked.MultiSampleType, 4);
        EXPECT_EQ(asked.PresentationInterval, D3DPRESENT_INTERVAL_ONE);
    }
    // The retry in a window also changes the setting.
    EXPECT_EQ(adapter.GetProperty(L"FullScreen"), 0);
}

TEST_F(AdapterTest, ActsAsAnotherCardForTests) {
    auto& config = Config::ConfigInstance();
    config.Set(L"graphics", L"useFakeID", L"1");
    config.Set(L"graphics", L"vendorID", L"0x1002");
    config.Set(L"graphics", L"driverVersion", L"1.2");
    Adapter adapter(card);
    // The configuration is shared by the whole program, so the switch is turned off before
    // anything is checked. The adapter keeps the identity it read when it was built.
    config.Set(L"graphics", L"useFakeID", L"0");
    EXPECT_EQ(adapter.GetIdentifier().VendorId, 0x1002u);
    // Each part of a version takes 16 bits, the first part highest: "1.2" gives 1, 2, 0, 0.
    EXPECT_EQ(adapter.GetIdentifier().DriverVersion, 0x0001000200000000u);
}

}
