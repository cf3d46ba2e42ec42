/*
 * Writes small effects and materials into a temporary folder, paints quads with them and reads
 * back the colour. The effects share one set of shaders that return plain colours, so a pixel
 * tells which technique, pass, material or parameter value was used. Most tests go from
 * WriteEffect or MakeWithEffect through MakeMaterial to Paint, while those that compare several
 * materials in one frame call DrawFrame themselves. File names are numbered, because the engine
 * and what it has loaded live on from test to test.
 */
#include "graphics/implementation/direct3d9/Effect.h"
#include "tests/graphics/GraphicsTest.h"

namespace Kesk::Graphics {

using Vertex::MakeQuad;

// Effects and materials of their own, which paint the screen.
class MaterialTest : public GraphicsTest {
protected:
    static constexpr uint32_t Red = 0xFFFF0000, Green = 0xFF00FF00, Blue = 0xFF0000FF;

    // Techniques have passes that paint in the colours "red", "green" and "blue", or in the parameter "paint".
    void WriteEffect(const std::string& file, const std::string& techniques) {
        // The effect's own value of paint is blue, which is what shows when neither a material nor
        // a draw sets another.
        Tests::WriteFile(folder.path / file, R"(
            param matrix wvp : WorldViewProjection;
            param float4 paint = 0 0 1 1;
            param texture diffuse_tex;
            vertex flat { v_color = a_color; v_uv = a_uv; return wvp * vec4(a_pos, 1); }
            pixel red { return vec4(1, 0, 0, 1); }
            pixel green { return vec4(0, 1, 0, 1); }
            pixel blue { return vec4(0, 0, 1, 1); }
            pixel painted { return paint; }
            pixel textured { return texture(diffuse_tex, v_uv); }
            )" + techniques);
    }

    static std::string MakePass(const std::string& pixel, const std::string& annotations = "") {
        return "pass p " + annotations + "{ vertex = flat; pixel = " + pixel + "; }";
    }

    com_ptr<IMaterial> MakeMaterial(const std::string& materials, const std::wstring& name = L"Test") {
        // A new file for each call, so the same markup given twice makes two separate materials.
        std::string file = Format("materials%d.xml", ++count);
        Tests::WriteFile(folder.path / file, "<materials>" + materials + "</materials>");
        return graphics.GetMaterial(StringUtil::FromUtf8(file) + L"|" + name, false);
    }

    // An effect of its own for each case, as effects are shared by name.
    com_ptr<IMaterial> MakeWithEffect(const std::string& techniques) {
        // Shares its counter with MakeMaterial: the first call in a run writes effect1.fx and then
        // materials2.xml.
        std::string file = Format("effect%d.fx", ++count);
        WriteEffect(file, techniques);
        return MakeMaterial("<material name='Test' shader='" + file + "'/>");
    }

    uint32_t Paint(const com_ptr<IMaterial>& material) {
        DrawFrame([&] { render.Draw({.quads = MakeQuad({0, 0, 100, 100}), .material = material}); });
        return GetPixel(50, 50);
    }

    Tests::TemporaryFolder folder;

private:
    // Static, as every test gets a fixture of its own and a count starting over would repeat names
    // the engine already knows.
    static inline int count = 0;
};

TEST_F(MaterialTest, LeavesNoStateToTheNextEffect) {
    auto tested = [&](const std::string& states) {
        return MakeWithEffect(
            "technique Shader1 { pass p { vertex = flat; pixel = red; AlphaTestEnable = true; " + states + " } }");
    };
    // The red has alpha 255, which isn't less than 200, so the alpha test rejects it. The next
    // effect also turns the test on but sets no function or reference, and would lose its pixels
    // too if these values stayed behind.
    EXPECT_NE(Paint(tested("AlphaFunc = Less; AlphaRef = 200;")), Red);
    EXPECT_EQ(Paint(tested("")), Red);
}

TEST_F(MaterialTest, APassWithoutShadersHasItsOwnTexture) {
    auto textured = MakeWithEffect("technique T {" + MakePass("textured") + "}");
    auto plain = MakeWithEffect("technique T { pass p { vertex = null; pixel = null; } }");
    auto paint = [&](const com_ptr<IMaterial>& material, uint32_t color) {
        // One pixel of the wanted colour, in a new texture for each call, so that the two paints
        // can't share one.
        com_ptr<ITexture> texture = graphics.CreateTexture({1, 1, 1, ITexture::Usage::Ordinary});
        *reinterpret_cast<uint32_t*>(texture->Lock().bits) = color;
        texture->Unlock();
        DrawFrame([&] {
            render.Draw({.quads = MakeQuad({0, 0, 100, 100}), .material = material, .texture = texture});
        });
        return GetPixel(50, 50);
    };
    // The order matters: the shader pass leaves the red texture behind, and the pass without
    // shaders shows blue only if its own texture replaces that.
    EXPECT_EQ(paint(textured, Red), Red);
    EXPECT_EQ(paint(plain, Blue), Blue);
}

TEST_F(MaterialTest, ChoosesTheTechniqueForTheCard) {
    // A technique named Shader1 wins over FixedFunction although it comes later, while an unknown
    // name like Other doesn't, yet is taken when it stands alone. Shader3 would be the best name,
    // but is passed over when it is marked External or names a rendering path that is missing, and
    // another technique of the file takes its place.
    struct {
        std::string techniques;
        uint32_t color;
    } cases[] = {
        {"technique FixedFunction {" + MakePass("red") + "} technique Shader1 {" + MakePass("green") + "}", Green},
        {"technique FixedFunction {" + MakePass("red") + "} technique Other {" + MakePass("green") + "}", Red},
        {"technique Other {" + MakePass("blue") + "}", Blue},
        {"technique Shader3 <External = \"shadow\"> {" + MakePass("red") + "} technique B {" + MakePass("green") + "}",
            Green},
        {"technique A {" + MakePass("blue") + "} technique Shader3 <RenderingPath = \"Missing\"> {" + MakePass("red") +
                "}",
            Blue},
    };
    for (const auto& [techniques, color] : cases) EXPECT_EQ(Paint(MakeWithEffect(techniques)), color) << techniques;
    // Here the one technique is ruled out and nothing can replace it, so the choice must fail
    // instead of going round.
    EXPECT_THROW(MakeWithEffect("technique Shader3 <External = \"x\"> {" + MakePass("red") + "}"), Exception)
        << "the search ends";
}

TEST_F(MaterialTest, GroupsThePassesOfATechnique) {
    auto material = MakeWithEffect("technique A <RenderingPass = PASS_STD> {" + MakePass("red") +
                                   MakePass("red", "<RenderingPath = \"Missing\">") +
                                   MakePass("red", "<RenderingPass = 150; FrustumMask = 6>") +
                                   MakePass("red", "<RenderingPass = 100>") + "}");
    // The passes are numbered 0 to 3 in the file, and neighbours with the same renderingPass form
    // a group. Passes 0 and 1 take 100 from the technique; pass 1 counts in passCount but isn't
    // enabled, as its path is missing. Pass 2 has 150. Pass 3 has 100 again but doesn't touch the
    // first group, so it makes a third.
    const std::vector<PassInfo>& groups = material->GetPassInfos();
    ASSERT_EQ(groups.size(), 3u);
    EXPECT_EQ(groups[0].renderingPass, 100u);
    EXPECT_EQ(groups[0].passCount, 2);
    EXPECT_EQ(groups[0].enabled, std::vector{0});
    EXPECT_EQ(groups[0].frustumMask, 1u);
    EXPECT_EQ(groups[1].renderingPass, 150u);
    EXPECT_EQ(groups[1].enabled, std::vector{2});
    // The groups' masks are 1 and 6 where they are checked: 6 contains 4, and no group has the bit
    // 8.
    EXPECT_TRUE(material->TestFrustumMask(4));
    EXPECT_FALSE(material->TestFrustumMask(8));
    material->SetActivePass(2);
    // The index counts groups, not passes: there are four passes, but 2 is the last valid value.
    EXPECT_THROW(material->SetActivePass(3), Exception);
}

TEST_F(MaterialTest, GivesEachMaterialItsOwnValues) {
    WriteEffect("painted.fx", "technique A {" + MakePass("painted") + "}");
    std::string materials = "<material name='Test' shader='painted.fx' paint='(1, 0, 0, 1)'/>";
    // Both come from the same markup and the same effect, so a value set on one would show on the
    // other if they shared it.
    auto red = MakeMaterial(materials), green = MakeMaterial(materials);
    auto plain = MakeMaterial("<material name='Test' shader='painted.fx'/>");
    green->Set(green->GetParameterID("paint"), Math::Vector4{0, 1, 0, 1});
    // All three are drawn in one frame, side by side and 100 pixels wide, so a value left over
    // from one draw would colour its neighbour.
    DrawFrame([&] {
        int x = 0;
        for (const auto& material : {red, green, plain}) {
            float left = float(x++ * 100);
            render.Draw({.quads = MakeQuad({left, 0, left + 100, 100}), .material = material});
        }
    });
    EXPECT_EQ(GetPixel(50, 50), Red);
    EXPECT_EQ(GetPixel(150, 50), Green);
    EXPECT_EQ(GetPixel(250, 50), Blue) << "what the effect says";
    EXPECT_EQ(green->Get<Math::Vector4>("paint"), (Math::Vector4{0, 1, 0, 1}));
    EXPECT_THROW(red->GetParameterID("unknown"), Exception);

    MaterialParameters parameters;
    parameters.Set(parameters.GetID(16, MaterialParameters::Type::Float4, "paint"), Math::Vector4{0, 1, 0, 1});
    DrawFrame([&] {
        // The table given with the draw counts more than the material's own red. The second draw
        // passes no table and has to get the red back.
        render.Draw({.quads = MakeQuad({0, 0, 100, 100}), .material = red, .parameters = &parameters});
        render.Draw({.quads = MakeQuad({100, 0, 200, 100}), .material = red});
    });
    EXPECT_EQ(GetPixel(50, 50), Green) << "for one draw";
    EXPECT_EQ(GetPixel(150, 50), Red);
}

TEST_F(MaterialTest, DrawsWithTheCurrentMaterialOfAGroup) {
    WriteEffect("painted.fx", "technique A {" + MakePass("painted") + "}");
    WriteEffect("green.fx", "technique A {" + MakePass("green") + "}");
    // Body isn't the first group in the file, so the name after the bar has to select it, and its
    // default isn't the first of its materials.
    Tests::WriteFile(folder.path / "group.xml", R"(<materials>
        <materialGroup name="Other"><material name="A" shader="green.fx"/></materialGroup>
        <materialGroup name="Body" default="Second">
            <material name="First" shader="green.fx"/>
            <material name="Second" shader="painted.fx" paint='(0, 0, 1, 1)'/>
        </materialGroup>
    </materials>)");
    auto group = MakeMaterial("<material name='Test' shader='group.xml|Body' paint='(1, 0, 0, 1)'/>");
    EXPECT_EQ(Paint(group), Red) << "the group's own value counts more";
    group->Set(group->GetParameterID("paint"), Math::Vector4{0, 0, 1, 1});
    EXPECT_EQ(Paint(group), Blue);
    group->SetCurrentMaterial(L"First");
    // green.fx paints without using paint, so the value set on the group doesn't show here.
    EXPECT_EQ(Paint(group), Green);
    // An unknown name leaves the current material as it was and doesn't throw.
    group->SetCurrentMaterial(L"Unknown");
    EXPECT_EQ(Paint(group), Green);
    EXPECT_THROW(MakeMaterial("<material name='Test' shader='group.xml|Missing'/>"), Exception);
    EXPECT_THROW(MakeMaterial("<material name='Test'/>"), Exception);
}

// Pictures are found by their file or by a description, and descriptions that only name a file share its texture.
TEST_F(MaterialTest, SharesTextures) {
    // Plain asks for nothing beyond its source file and so leads to that file's texture. Target
    // has no source and is created with the size given.
    Tests::WriteFile(folder.path / "textures.xml", R"(<textures>
        <texture name="Plain" source="ui2/Images/Mirvo.png" x="0" y="0" mipmaps="0"/>
        <texture name="Target" x="64" y="32" mipmaps="1" usage="3"/>
    </textures>)");
    com_ptr<ITexture> picture = graphics.GetTexture(L"ui2/Images/Mirvo.png");
    EXPECT_EQ(graphics.GetTexture(L"UI2\\images/mirvo.png"), picture);
    EXPECT_EQ(graphics.GetTexture(L"textures.xml|Plain"), picture);
    EXPECT_EQ(graphics.GetTexture(L"textures.xml|Target")->GetInfo().height, 32);
    EXPECT_THROW(graphics.GetTexture(L"textures.xml|Missing"), Exception);
    EXPECT_THROW(graphics.CreateTexture({.width = 8, .height = 8, .type = 1}), Exception);
}

}
