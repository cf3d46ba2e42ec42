/*
 * Renders small scenes and compares nine sampled points of the picture with a short text, one
 * letter to a colour. The tests write their figures, effects and stages as XML that cuts squares
 * out of one sheet of red, green, blue and white, then move time on by hand with Update. Camera,
 * spacing and square size are matched so that a neighbouring sample lands in the next square.
 * Files have to be written before the stage, figure or effect that reads them is created, and
 * LookFrom has to follow Open, which replaces the stage along with its camera.
 */
#include "tests/screen/GameScreen.h"
#include "tests/support/Support.h"
#include "visuals/display/IStage.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Display {

using Math::Vector3;

// A scene of squares in plain colours, which stand 20 units from each other and are 16 wide.
class SceneTest : public testing::Test {
protected:
    SceneTest() {
        // Header and colours contain zero bytes, so their lengths are given explicitly. The loops
        // write 32 rows of four squares, 32 pixels each, with the bytes of a pixel in the order
        // blue, green, red, alpha.
        std::string sheet("\0\0\2\0\0\0\0\0\0\0\0\0\x80\0\x20\0\x20\x28", 18);
        for (int y = 0; y < 32; ++y)
            for (const char* color : {"\0\0\xFF\xFF", "\0\xFF\0\xFF", "\xFF\0\0\xFF", "\xFF\xFF\xFF\xFF"})
                for (int x = 0; x < 32; ++x) sheet.append(color, 4);
        Tests::WriteFile("red-green-blue-white.tga", sheet);
        Open({});
        LookFrom(0);
    }

    void Open(const std::wstring& file) {
        stage = IStage::Create(screen.system, file);
        stage->Activate(true);
        stage->GetCamera().SetTargetHeight(0);
    }

    // So that a unit has eight pixels.
    void LookFrom(float height, Vector3 at = {}) { stage->SetFocus(at, height, 56 / 96.0f); }

    // What is seen in the three rows around the middle, by the colours' first letters: dark ones are small.
    std::string Look() {
        screen.graphics->GetRasterizer().RenderFrame(true);
        const std::vector<uint32_t> pixels = screen.GetPixels();
        std::string rows;
        for (int y : {-20, 0, 20}) {
            if (!rows.empty()) rows += '/';
            for (int x : {-20, 0, 20}) {
                // The middle of the screen is at 512, 384 and a unit has 8 pixels, so the samples
                // lie at columns 352, 512 and 672 and rows 224, 384 and 544.
                const uint32_t pixel = pixels[size_t((384 + 8 * y) * 1024 + 512 + 8 * x)];
                const uint32_t most = std::max({pixel >> 16 & 255, pixel >> 8 & 255, pixel & 255});
                int color = 0;
                // A channel counts when it exceeds seven tenths of the strongest one, and the
                // three bits, red first, pick the letter. For a pixel of 255, 128, 0 the limit is
                // 178, so only red counts: 100 in binary is 4, the letter R. Below 180 the letter
                // is small, and below 32 the sample is a dot.
                for (int shift : {16, 8, 0}) color = 2 * color + ((pixel >> shift & 255) > most * 7 / 10);
                rows += most < 32 ? '.' : (most < 180 ? "?bgcrmyw" : "?BGCRMYW")[color];
            }
        }
        return rows;
    }

    // Members are made in this order and destroyed in reverse, so the stage goes before the screen
    // it draws on, and the folder goes last.
    Tests::TemporaryFolder folder;
    Tests::GameScreen screen;
    com_ptr<IStage> stage;
};

// At detail 2 a square of 32 pixels is 16 units wide and its pivot of 8 8 is the middle. The Hat
// is dimmed to half, hence its small w. From behind, the Body changes to its green picture and the
// Hair, now at depth 13, covers the Hat at 12.
TEST_F(SceneTest, APuppetIsPutTogetherAsItsFilesSay) {
    std::filesystem::create_directory("motions");
    Tests::WriteFile("motions/arms.xml", R"(<motions>
        <motion name="Stand" length="1" loop="1"/>
        <motion name="Wave" length="1"><track part="Arm"><key t="0"/><key t="1" ease="line" y="-20"/></track>
            <track part="Hat"><key t="0"/><key t="0.5" alpha="0"/></track></motion>
        <motion name="Cut" length="1"><track part="Weapon"><key t="0.19"/><key t="0.195" y="-40"/></track></motion>
        <motion name="Roll" length="1"><track part="Body"><key t="0" turn="90"/></track></motion></motions>)");
    Tests::WriteFile(
        "puppet.xml", R"(<figure picture="red-green-blue-white.tga" detail="2" height="40" shadow="1" motions="arms">
        <part name="Body" parent="Root" place="0 0" depth="10" picture="0 0 32 32" pivot="8 8"
            behind="32 0 32 32" behindPivot="8 8"/>
        <part name="Arm" parent="Body" place="20 0" depth="20" picture="64 0 32 32" pivot="8 8"/>
        <part name="Hat" parent="Body" place="0 -20" depth="12" dim="0.5" picture="96 0 32 32" pivot="8 8"/>
        <part name="Hair" parent="Hat" depth="11" behindDepth="13" picture="0 0 32 32" pivot="8 8"/>
        <mesh name="Coat" slot="Body"><part name="Body" parent="Root" picture="96 0 32 32" pivot="8 8"/>
            <part name="Tail" parent="Body" place="0 20" picture="32 0 32 32" pivot="8 8"/></mesh>
        <point name="Hand" part="Arm" place="0 0"/></figure>)");
    // These meshes are in a file that the puppet does not name, and they must still fit it through
    // the names of its parts.
    Tests::WriteFile("costumes.xml", R"(<figure picture="red-green-blue-white.tga" detail="2">
        <mesh name="Cape"><part name="Cape" parent="Body" place="-20 0" picture="32 0 32 32" pivot="8 8"/></mesh>
        <mesh name="Sword"><part name="Weapon" parent="Body" place="20 20" depth="30" picture="32 0 32 32" pivot="8 8"/></mesh>
        </figure>)");
    com_ptr<ICharacter> puppet = stage->CreateObject(L"puppet.xml");
    auto play = [&](const wchar_t* motion, float seconds) { puppet->PlayAnimation(motion), stage->Update(seconds); };
    // The steps build on each other: direction, parts and glow stay until a later step changes
    // them, so their order matters. In "all aglow" the dimmed Hat has 127 in each channel and
    // gains 0.4 * 255 = 102 of blue; the limit is then 160, so only blue counts and w becomes B.
    // In "waving" the Hair vanishes with its parent, or red would show. In "twice as wide" the
    // Body ends at 16 and the Arm begins at 24, so the sample at 20 falls between them.
    const struct {
        const char* what;
        std::function<void()> change;
        std::string look;
    } steps[] = {
        {"from the right",
            [&] {
                puppet->SetDirection({1, 0, 0});
            },
            ".w./.RB/..."},
        {"from the left",
            [&] {
                puppet->SetDirection({-1, 0, 0});
            },
            ".w./BR./..."},
        {"from behind",
            [&] {
                puppet->SetDirection({0, 0, 1});
            },
            ".R./BG./..."},
        {"turned back",
            [&] {
                puppet->SetDirection({1, 0, -1});
            },
            ".w./.RB/..."},
        {"in a coat", [&] { puppet->SetPart(L"Coat", true); }, ".w./.WB/.G."},
        {"which glows",
            [&] {
                puppet->SetPartGlow(L"Coat", {0, 0, 1, 1});
            },
            ".w./.WB/.C."},
        {"in a cape, too", [&] { puppet->SetPart(L"Cape", true); }, ".w./GWB/.C."},
        {"without them", [&] { puppet->ClearParts(); }, ".w./.RB/..."},
        {"all aglow",
            [&] {
                puppet->SetGlow({0, 0, 1, 0.4f});
            },
            ".B./.RB/..."},
        {"half there", [&] { puppet->SetGlow({}), puppet->SetAlpha(0.5f); }, ".w./.rb/..."},
        {"waving", [&] { puppet->SetAlpha(1), play(L"Wave", 1); }, "..B/.R./..."},
        {"rolling", [&] { play(L"Roll", 0.5f); }, ".../.Rw/.B."},
        {"cutting", [&] { puppet->SetPart(L"Sword", true), play(L"Cut", 0.2f); }, ".wG/.RB/..."},
        {"cutting fast", [&] { puppet->SetTrail(true); }, ".wG/.RB/..W"},
        {"unknown", [&] { puppet->ClearParts(), play(L"Fly", 0.5f); }, ".w./.RB/..."},
        {"twice as wide",
            [&] {
                puppet->SetScale({2, 1, 1});
            },
            ".w./.R./..."},
        {"gone", [&] { puppet->SetVisible(false); }, ".../.../..."},
    };
    for (const auto& [what, change, look] : steps) {
        change();
        EXPECT_EQ(Look(), look) << what;
    }
}

TEST_F(SceneTest, AnEffectStandsAndRunsAsItsFileSays) {
    // Four frames in a length of 1 last 0.25 each, so 0.6 shows the third, and 1.3 in a loop is
    // 0.3, the second. A pivot of 16 56 lies 40 pixels below the middle of the square, which at
    // scale 0.5 puts the square 20 units higher, where turn and mirror can be seen to move it. At
    // scale 1 with pivot 24 24 the square reaches from -24 to 8 and so covers two samples each
    // way.
    const struct {
        const char* layer; // its frames are red, green, blue and white
        float time;
        std::string look;
    } cases[] = {
        {"frames='4'", 0.1f, ".../.R./..."},
        {"frames='4'", 0.6f, ".../.B./..."},
        {"frames='4'", 1.1f, ".../.../..."},
        {"frames='4' loop='1'", 1.3f, ".../.G./..."},
        {"frames='2' length='2' first='2'", 1.1f, ".../.W./..."},
        {"frames='4' delay='1'", 0.5f, ".../.../..."},
        {"frames='4' delay='1'", 1.3f, ".../.G./..."},
        {"lift='20' ahead='20'", 0.1f, "..R/.../..."},
        {"onHead='1'", 0.1f, ".R./.../..."},
        {"sway='20 0'", 0.25f, ".../..R/..."},
        {"sway='0 20'", 0.75f, ".../.../.R."},
        {"turn='90' pivot='16 56'", 0.1f, ".../..R/..."},
        {"aim='1' pivot='-24 16'", 0.1f, ".../..R/..."},
        {"mirror='1' pivot='16 56'", 0.1f, ".../.../.R."},
        {"scale='1' pivot='24 24'", 0.1f, "RR./RR./..."},
        {"first='3' color='#00ff00'", 0.1f, ".../.G./..."},
        {"first='3' alpha='0.5'", 0.1f, ".../.w./..."},
        {"first='1' glow='#0000ff'", 0.1f, ".../.C./..."},
    };
    Tests::WriteFile("nobody.xml", "<figure picture='red-green-blue-white.tga' height='20'/>");
    com_ptr<ICharacter> host = stage->CreateObject(L"nobody.xml");
    host->SetDirection({1, 0, 0});
    host->SetPosition({100, 0, 50});
    // The camera follows the host away from the origin, so an effect that ignored its host's place
    // would be out of the picture.
    LookFrom(0, host->GetPosition());
    for (int number = 0; const auto& [layer, time, look] : cases) {
        const std::string file = std::to_string(++number) + ".xml";
        std::string all = "<effects><effect picture='red-green-blue-white.tga' frame='32 32' ";
        // The usual values are added only where the case names none of its own, since XML forbids
        // the same attribute twice in one element.
        for (auto [name, usual] : {std::pair{"length", "1"}, {"pivot", "16 16"}, {"scale", "0.5"}})
            if (std::string_view(layer).find(name) == std::string_view::npos) all += Format("%s='%s' ", name, usual);
        Tests::WriteFile(file, all + layer + "/></effects>");
        com_ptr<IEffect> effect = stage->CreateEffectOn(StringUtil::FromUtf8(file), *host);
        stage->Update(time);
        EXPECT_EQ(Look(), look) << layer << " after " << time;
        effect.Reset();
        stage->Update(9); // to its end
    }
}

TEST_F(SceneTest, WhatFliesPointsAheadWithItsBackUp) {
    Tests::WriteFile("bird.xml", "<effects><effect picture='red-green-blue-white.tga' frame='32 32' length='1' "
                                 "pivot='16 72' scale='0.5' aim='1'/></effects>");
    // The pivot is 56 pixels below the middle, 28 units at this scale. Turned by 45 degrees the
    // square lies about 20 units to the side and 20 up, on a corner sample. In all three
    // directions it must be an upper corner; a plain turn would put the bird that flies left below
    // its path.
    for (auto [direction, look] :
        {std::pair(Vector3{1, 1, 0}, "R../.../..."), {{-1, 1, 0}, "..R/.../..."}, {{1, -1, 0}, "..R/.../..."}}) {
        com_ptr<IEffect> bird = stage->CreateEffectAt(L"bird.xml", {}, direction);
        EXPECT_EQ(Look(), look) << direction.x << direction.y;
        // Stopped before the next one comes, so that only one bird is in the picture.
        bird->Stop();
    }
}

TEST_F(SceneTest, AFlatEffectLiesOnTheGround) {
    Tests::WriteFile("ring.xml", "<effects><effect picture='red-green-blue-white.tga' frame='32 32' length='1' "
                                 "pivot='16 16' scale='0.5' flat='1'/></effects>");
    com_ptr<IEffect> ring = stage->CreateEffectAt(L"ring.xml", {}, {});
    EXPECT_EQ(Look(), ".../.../...") << "from the side";
    // From this height the camera looks down on the ground, where a flat picture shows its face
    // instead of its edge.
    LookFrom(1000);
    EXPECT_EQ(Look(), ".../.R./...");
}

TEST_F(SceneTest, ABankOfFogHasItsOwnSize) {
    Tests::WriteFile("fog.xml", "<effects><effect picture='red-green-blue-white.tga' frame='32 32' length='1' loop='1' "
                                "pivot='16 16' scale='0.5'/></effects>");
    // Three times the height makes the 16 units into 48, from -24 to 24, which reaches the samples
    // at -20 and 20.
    com_ptr<IEffect> fog = stage->CreateFog(L"fog.xml", {}, {1, 3, 1});
    EXPECT_EQ(Look(), ".R./.R./.R.");
}

TEST_F(SceneTest, APointIsWhereItIsDrawn) {
    Tests::WriteFile("dot.xml", "<effects><effect picture='red-green-blue-white.tga' frame='32 32' length='1' "
                                "pivot='16 16' scale='0.1'/></effects>");
    for (bool isFlat : {false, true})
        for (Vector3 point : {Vector3{50, 0, 0}, {50, 10, 90}, {-30, -10, -40}}) {
            stage->GetCamera().SetProjectionMode(isFlat);
            com_ptr<IEffect> dot = stage->CreateEffectAt(L"dot.xml", point, {});
            // Called only to draw a frame, since the pixel is read from it. The projected place is
            // a fraction of the screen and is therefore multiplied by its size.
            Look();
            const Vector3 place = stage->ProjectToScreen(point);
            EXPECT_EQ(screen.GetPixel(int(place.x * 1024), int(place.y * 768)), 0xFFFF0000) << isFlat << point.x;
        }
}

TEST_F(SceneTest, AJewelFliesFallsAndGoes) {
    Tests::WriteFile("jewel.xml", "<effects><effect picture='red-green-blue-white.tga' frame='32 32' frames='4' "
                                  "length='1' pivot='16 16' scale='0.5'/></effects>");
    // No dispersion and equal shortest and longest lives leave nothing to chance. The jewel moves
    // 40 * 0.5 = 20 units, one sample, to the right with each step. It stays on the ground once it
    // has come down, and after 1.5 seconds it is past its life of 1.4.
    stage->CreateJewelBurst({.position = {-20, 20, 0},
        .name = L"jewel.xml",
        .colour = {0, 1, 0},
        .dispersion = 0,
        .force = {40, 0, 0},
        .gravity = {0, -80, 0},
        .ttlMin = 1.4f,
        .ttlMax = 1.4f});
    for (const char* look : {"G../.../...", ".../.G./...", ".../..G/...", ".../.../..."}) {
        EXPECT_EQ(Look(), look);
        stage->Update(0.5f);
    }
}

TEST_F(SceneTest, TheGroundLiesAsItsFileSaysUpToItsEdges) {
    Tests::WriteFile("land.xml", R"(<stage width="4000" depth="400" light="#FFFFFF">
        <ground picture="red-green-blue-white.tga" tile="80"/>
        <patch picture="red-green-blue-white.tga" tile="320" area="1600 160 80 80"/></stage>)");
    Open(L"land.xml");
    // A tile of 80 units holds the four colours, 20 units each. Around 30 the samples lie at 10,
    // 30 and 50, which gives RGB; around 3970 they lie at 30, 50 and 70 within a tile, which gives
    // GBW. The patch has a tile of 320, so a colour is 80 wide and its whole area from 1600 to
    // 1680 is red.
    for (auto [x, look] : {std::pair(30, "RGB"), {3970, "GBW"}, {1590, "BWR"}, {1630, "RRR"}}) {
        LookFrom(1000, {float(x), 0, 200});
        EXPECT_EQ(Look().substr(0, 3), look) << x;
    }
}

TEST_F(SceneTest, PropsStandAsTheirFileSaysAndLetTheHeroBeSeen) {
    // The props give only a rectangle, not a file; their picture comes from land.png, named after
    // the stage file.
    std::filesystem::copy_file("red-green-blue-white.tga", "land.png");
    Tests::WriteFile("land.xml", R"(<stage width="4000" depth="400" light="#FFFFFF">
        <ground picture="red-green-blue-white.tga" tile="80"/>
        <prop name="Fence" picture="0 0 64 32" pivot="16 16" scale="0.5"/>
        <prop name="Tree" picture="64 0 32 32" pivot="16 31"/>
        <prop name="Rug" picture="96 0 32 32" pivot="16 16" scale="0.5" flat="1"/> <place prop="Rug" x="2010" z="200"/>
        <place prop="Fence" x="1000" z="200"/> <place prop="Fence" x="1200" z="200" left="1"/>
        <place prop="Fence" x="1400" z="200" size="3"/> <place prop="Tree" x="1600" z="190"/></stage>)");
    Open(L"land.xml");
    // The second of updating gives a prop in front of the focus time to fade.
    auto lookAt = [&](float x) { return LookFrom(0, {x, 0, 200}), stage->Update(1), Look(); };
    // A Fence is red and green, 16 units each, with the pivot in the red. The sample 20 to the
    // right therefore meets green, or to the left when the prop is turned. At size 3 the red alone
    // is 48 wide and covers all nine samples.
    for (auto [x, look] : {std::pair(1000, ".../.RG/..."), {1200, ".../GR./..."}, {1400, "RRR/RRR/RRR"}})
        EXPECT_EQ(lookAt(float(x)), look) << x;
    // The Tree stands 10 units nearer than the focus and reaches 16 to either side. It is half
    // transparent over the focus at 1600, and solid again from 1620, which it no longer covers.
    EXPECT_EQ(lookAt(1600), ".b./.b./...") << "it hides him";
    EXPECT_EQ(lookAt(1620), "B../B../...");
    EXPECT_EQ(lookAt(2010), ".../.../...") << "a rug lies";
    LookFrom(1000, {2010, 0, 200});
    EXPECT_EQ(Look(), "WRG/.W./...") << "before the land behind it";
}

TEST_F(SceneTest, FiguresStayBrightInTheDark) {
    std::filesystem::copy_file("red-green-blue-white.tga", "land.png");
    Tests::WriteFile("land.xml", R"(<stage width="4000" depth="400" light="#404040">
        <ground picture="red-green-blue-white.tga" tile="80"/>
        <prop name="Post" picture="0 0 32 32" pivot="16 16" scale="0.5"/> <place prop="Post" x="980" z="200"/></stage>)");
    Tests::WriteFile("somebody.xml", R"(<figure picture="red-green-blue-white.tga" detail="2">
        <part name="Body" parent="Root" place="0 0" picture="32 0 32 32" pivot="8 8"/></figure>)");
    Open(L"land.xml");
    LookFrom(0, {1000, 0, 200});
    com_ptr<ICharacter> somebody = stage->CreateObject(L"somebody.xml");
    somebody->SetPosition({1000, 0, 200});
    // The light of 0x40 leaves the Post's red at 64, which reads as a small r, while the figure's
    // green keeps its full brightness.
    EXPECT_EQ(Look(), ".../rG./...");
}

TEST_F(SceneTest, FiguresAndPropsCastShadows) {
    std::filesystem::copy_file("red-green-blue-white.tga", "land.png");
    Tests::WriteFile("land.xml", R"(<stage width="4000" depth="400" light="#FFFFFF">
        <ground picture="red-green-blue-white.tga" tile="80"/>
        <prop name="Wall" picture="0 0 128 32" pivot="64 32"/> <place prop="Wall" x="1010" z="226"/></stage>)");
    Tests::WriteFile("nobody.xml", "<figure picture='red-green-blue-white.tga' height='20' shadow='16'/>");
    Open(L"land.xml");
    LookFrom(1000, {30, 0, 200});
    com_ptr<ICharacter> somebody = stage->CreateObject(L"nobody.xml");
    somebody->SetPosition({30, 0, 220});
    // The figure has no parts, so only its shadow is drawn. It stands 20 units behind the focus,
    // at the middle sample of the top row, and darkens the green there.
    EXPECT_EQ(Look().substr(0, 3), "RgB");
    LookFrom(1000, {1010, 0, 200});
    // The top row lies at 220, just before the wall at 226. The ground at 1010 is blue, 50 units
    // into its tile, and the shadow makes it a small b.
    EXPECT_EQ(Look()[1], 'b') << "before the wall";
}

TEST_F(SceneTest, TheSkyStandsBehindTheLand) {
    Tests::WriteFile("land.xml", R"(<stage width="4000" depth="400" light="#FFFFFF" sky="#FF00FF">
        <ground picture="red-green-blue-white.tga" tile="80"/>
        <far picture="red-green-blue-white.tga" width="80" height="15"/></stage>)");
    Open(L"land.xml");
    LookFrom(0, {1010, 0, 400});
    // The far picture is 15 units high and so ends below the top row at 20, where the sky shows.
    EXPECT_EQ(Look(), "MMM/GBW/...");
}

TEST_F(SceneTest, FogSwallowsWhatLiesBehindItsFarEnd) {
    // In the first case the ground is hardly any way towards the far end, and in the second it
    // lies wholly beyond it. In the third the near end is farther than the far end, and no fog
    // must appear.
    for (auto [near, far, look] : {std::tuple(0, 1'000'000, "RGB"), {0, 1, "GGG"}, {1'000'000, 0, "RGB"}}) {
        Tests::WriteFile("land.xml", Format(R"(<stage width="4000" depth="400" light="#FFFFFF" fog="#00FF00"
            fogNear="%d" fogFar="%d" fogMost="1"><ground picture="red-green-blue-white.tga" tile="80"/></stage>)",
                                         near, far));
        Open(L"land.xml");
        LookFrom(1000, {30, 0, 200});
        EXPECT_EQ(Look().substr(0, 3), look) << near << " to " << far;
    }
}

TEST_F(SceneTest, VeilsLieOnTheGround) {
    LookFrom(1000);
    // Half transparent white reads as w. The rectangle reaches 30 units both ways along its
    // direction, and the circle's 24 stop short of the corners. The fan is given by its whole
    // angle in radians and its radius: from its tip at 3 the corner samples lie 0.87 radians off
    // the axis, within the half of 2.4 but not within the half of 1.
    const struct {
        IShape::Kind kind;
        float first, second;
        Vector3 direction;
        std::string look;
    } cases[] = {
        {IShape::Rectangle, 10, 30, {0, 0, 1}, ".w./.w./.w."},
        {IShape::Rectangle, 10, 30, {1, 0, 0}, ".../www/..."},
        {IShape::Circle, 24, 24, {0, 0, 1}, ".w./www/.w."},
        {IShape::Fan, 2.4f, 30, {1, 0, 0}, "..w/..w/..w"},
        {IShape::Fan, 1, 30, {-1, 0, 0}, ".../w../..."},
    };
    com_ptr<ICharacter> host = stage->CreateObject({});
    for (const auto& [kind, first, second, direction, look] : cases) {
        com_ptr<IShape> shape = stage->CreateShape(kind, host.Get());
        shape->SetSize(first, second);
        shape->SetDirection(direction);
        // The shift of 3 along the direction puts the middle sample behind the tip of the fan, so
        // it must stay dark.
        shape->SetPosition(direction * 3);
        EXPECT_EQ(Look(), look) << kind;
        host->SetPosition({0, 0, 40});
        // A shape's position counts from its host. With the host moved by 40, taking its position
        // off again must leave the veil at the same spot on the ground.
        shape->SetPosition(direction * 3 - host->GetPosition());
        EXPECT_EQ(Look(), look) << kind << " seen from its host";
        host->SetPosition({});
    }
}

}
