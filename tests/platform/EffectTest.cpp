/*
 * Compiles short effect texts and checks the result in four ways: by pixels drawn with it, by the
 * names and annotations it reports, by the state requests it sends, and by its error messages. The
 * texts come from strings in the tests, and a map answers their includes. A test fills that map
 * before it compiles, then sets parameters, begins a pass and draws. The effects of one test share
 * a parameter pool, so a shared value set through one of them shows in the others.
 */
#include "base/StringUtil.h"
#include "tests/platform/TestDevice.h"

namespace Kesk::Tests {

class EffectTest : public DeviceTest {
protected:
    // Answers includes from memory. A name that isn't in the map gives nullopt, which the compiler
    // reports as "cannot include".
    struct Files : ID3DXInclude {
        std::map<std::string, std::string> texts;

        std::optional<std::string> Open(const std::string& name) override {
            auto found = texts.find(name);
            return found == texts.end() ? std::nullopt : std::optional(found->second);
        }
    };

    // Gives null when the text doesn't compile, with the reason in errors. That string is cleared
    // first, so after a second call it can't show the message of the first one.
    com_ptr<ID3DXEffect> Make(const std::string& text) {
        static const D3DXMACRO macros[] = {{"PASS_STD", "100"}};
        errors.clear();
        return D3DXCreateEffect(device, text, macros, &files, pool, errors);
    }

    // The target is cleared to 0 before the pass begins, so alpha and color in the result come
    // from this draw alone. The quad covers the whole target in half grey, which halves whatever a
    // shader multiplies by v_color, and the pixel read is the one in the middle.
    uint32_t Draw(ID3DXEffect& effect, int pass = 0) {
        Clear(0);
        effect.BeginPass(pass);
        DrawQuad({0, 0, 64, 48}, 0xFF808080);
        return GetPixel(32, 24);
    }

    Files files;
    // A new pool for every test, because the fixture is built anew: shared values don't pass from
    // one test to the next.
    com_ptr<ID3DXEffectPool> pool = D3DXCreateEffectPool();
    std::string errors;
};

// Has no technique, so it compiles only as an include or as the head of a longer text. side grows
// from 0 at the left edge to 1 at x = 64, which makes it 0.5 at the pixel that Draw reads.
static const std::string common = R"(
shared param float4 tint = 1 1 1 1;
param matrix place : WorldViewProjection;
varying float side;
functions { vec4 Half(vec4 color) { return color * 0.5; } }
vertex plain { v_color = a_color; v_uv = a_uv; side = a_pos.x / 64.0; return place * vec4(a_pos, 1); }
)";

// Needs "common.fx" in the map before it is compiled. Its techniques differ in which texture they
// sample: bright takes second, dark takes first, and the last technique has no shaders at all.
static const std::string sprite = R"(#include "common.fx"
param texture first <name = "Wall.png"; grade = 3>;
param texture second;
param float strength[2] = 1 0.5;
/* two ways
   to draw */
pixel bright { return texture(second, v_uv) * v_color * tint * strength[0]; }
pixel dark { return Half(texture(first, v_uv) * v_color); }
pixel ramp { return vec4(side, 0, 0, 1); }
technique Shader2 <RenderingSorting = 2> {
    pass p0 <RenderingPass = PASS_STD> { vertex = plain; pixel = bright; }
    pass p1 { vertex = plain; pixel = ramp; AlphaBlendEnable = true; SrcBlend = One; DestBlend = One; }
}
technique Shader1 { pass only { vertex = plain; pixel = dark; ColorWriteEnable = Red | Green; } }
technique FixedFunction { pass only { vertex = null; pixel = null; } }
)";

TEST_F(EffectTest, DrawsWithTheChosenTechnique) {
    files.texts["common.fx"] = common;
    com_ptr<ID3DXEffect> effect = Make(sprite);
    ASSERT_TRUE(effect) << errors;
    com_ptr<IDirect3DTexture9> red = MakeTexture(1, 1, {0xFFFF0000}), green = MakeTexture(1, 1, {0xFF00FF00});
    effect->GetParameterByName("first")->SetTexture(red.Get());
    effect->GetParameterByName("second")->SetTexture(green.Get());
    effect->GetParameterByName("place")->SetMatrix(pixels);

    // No technique is chosen yet, so the first one draws: green texture * half grey * tint 1 *
    // strength[0] 1 = 0x80 in green.
    EXPECT_TRUE(IsNear(0xFF008000, Draw(*effect)));
    // The ramp gives side = 32 / 64 = 0.5 in red, and adding that to the cleared black leaves it
    // at 0x80.
    EXPECT_TRUE(IsNear(0xFF800000, Draw(*effect, 1)));

    // What belongs to one pass stays with the state manager: here nobody takes the blending back.
    device.SetRenderState(D3DRS_ALPHABLENDENABLE, 0);
    // Red * half grey * 0.5 is a quarter, 0x40. The pass writes red and green alone, so alpha
    // keeps the 0 of the clear.
    effect->SetTechnique(*effect->GetTechniqueByName("Shader1"));
    EXPECT_TRUE(IsNear(0x00400000, Draw(*effect)));

    // The pass before left the write mask at red and green. With 15 all four channels are written
    // again, without which alpha would stay 0 here too.
    device.SetRenderState(D3DRS_COLORWRITEENABLE, 15);
    // Empties the stage, so the texture seen below has to come from the effect and not from the
    // draw before. Red shows that first was taken; second would give 0xFF008000.
    device.SetTexture(0, nullptr);
    effect->SetTechnique(*effect->GetTechniqueByName("FixedFunction"));
    EXPECT_TRUE(IsNear(0xFF800000, Draw(*effect))) << "its first texture";
}

TEST_F(EffectTest, TellsWhatTheFileSays) {
    files.texts["common.fx"] = common;
    com_ptr<ID3DXEffect> effect = Make(sprite);
    ASSERT_TRUE(effect) << errors;
    const EffectTechnique& technique = effect->GetTechnique();
    EXPECT_EQ("Shader2", technique.name);
    EXPECT_EQ("2", technique.annotations.at("RenderingSorting"));
    // The file says PASS_STD, and the macro given in Make turns it into 100 before the annotation
    // is stored.
    EXPECT_EQ("100", technique.passes[0].annotations.at("RenderingPass"));

    const EffectParameter& first = *effect->GetParameterByName("first");
    EXPECT_EQ("Wall.png", first.annotations.at("name"));
    EXPECT_EQ("WorldViewProjection", effect->GetParameterByName("place")->semantic);
    // Counted in bytes: two floats of 4 bytes.
    EXPECT_EQ(8u, effect->GetParameterByName("strength")->value.size());
    EXPECT_EQ(nullptr, effect->GetParameterByName("third"));
    // Neither pass of Shader2 samples first: bright reads second, and ramp reads no texture. In
    // Shader1 the shader dark does.
    EXPECT_FALSE(effect->IsParameterUsed(first, technique));
    EXPECT_TRUE(effect->IsParameterUsed(first, *effect->GetTechniqueByName("Shader1")));
}

TEST_F(EffectTest, SharedParametersReachEveryEffectOfAPool) {
    const std::string text =
        common + "pixel flat { return tint; } technique T { pass p { vertex = plain; pixel = flat; } }";
    com_ptr<ID3DXEffect> one = Make(text), other = Make(text);
    other->GetParameterByName("place")->SetMatrix(pixels);
    // Set through one effect and drawn with the other: tint is declared shared, so blue has to
    // arrive there. The matrix place isn't shared and was set for the other effect alone.
    one->GetParameterByName("tint")->SetVector({0, 0, 1, 1});
    EXPECT_EQ(0xFF0000FF, Draw(*other));

    // Its own parameters stay its own: nothing was placed.
    EXPECT_EQ(0u, Draw(*one));

    // The pool knows tint as a float4 from the effects above. This text has no technique either,
    // but the clash of types is what gets reported.
    EXPECT_FALSE(Make("shared param float tint = 1;"));
    EXPECT_EQ("line 1: another type is shared as tint", errors);
}

// Notes every request in place of the device.
class Recorder : public ReferenceCounted, public ID3DXEffectStateManager {
public:
    // In the order of arrival, each as "kind stage state value", with 0 where a request has no
    // stage or no state.
    std::vector<std::string> requests;

    void SetRenderState(D3DRENDERSTATETYPE state, uint32_t value) override { Note("render", 0, state, value); }
    void SetSamplerState(int stage, D3DSAMPLERSTATETYPE state, uint32_t value) override {
        Note("sampler", stage, state, value);
    }
    void SetTextureStageState(int stage, D3DTEXTURESTAGESTATETYPE state, uint32_t value) override {
        Note("stage", stage, state, value);
    }
    // Textures and shaders are noted as 1 or 0, set or null, since their addresses differ from run
    // to run.
    void SetTexture(int stage, IDirect3DTexture9* texture) override { Note("texture", stage, 0, texture != nullptr); }
    void SetVertexShader(IDirect3DShader9* shader) override { Note("vertex", 0, 0, shader != nullptr); }
    void SetPixelShader(IDirect3DShader9* shader) override { Note("pixel", 0, 0, shader != nullptr); }

private:
    void Note(const char* what, int stage, int state, uint32_t value) {
        requests.push_back(Format("%s %d %d %d", what, stage, state, value));
    }
};

TEST_F(EffectTest, EveryStateOfAPassGoesThroughTheStateManager) {
    com_ptr<ID3DXEffect> effect = Make(common + R"(
        param texture picture;
        pixel flat { return texture(picture, v_uv); }
        technique T { pass p {
            vertex = plain; pixel = flat;
            ZFunc = LessEqual; TextureFactor = 0xFF; MipMapLodBias[1] = 0.5; AddressU = Clamp; ColorOp[1] = Disable;
        } })");
    ASSERT_TRUE(effect) << errors;
    auto recorder = MakeCounted<Recorder>();
    effect->SetStateManager(recorder);
    effect->BeginPass(0);
    // States come in the order of the pass, then the shaders, then the textures, although the pass
    // names its shaders first. A state without an index goes to stage 0, as AddressU does. The
    // float 0.5 travels as its bits, 0x3F000000 = 1056964608. The last entry is a null texture, as
    // picture has no value yet.
    EXPECT_EQ((std::vector<std::string>{"render 0 23 4", "render 0 60 255", "sampler 1 8 1056964608", "sampler 0 1 3",
                  "stage 1 1 1", "vertex 0 0 1", "pixel 0 0 1", "texture 0 0 0"}),
        recorder->requests);

    recorder->requests.clear();
    // Nothing has changed since BeginPass, so nothing may be sent again. After picture gets a
    // texture, the second commit sends that one request and none of the states.
    effect->CommitChanges();
    EXPECT_TRUE(recorder->requests.empty());
    effect->GetParameterByName("picture")->SetTexture(MakeTexture(1, 1, {0}).Get());
    effect->CommitChanges();
    EXPECT_EQ(std::vector<std::string>{"texture 0 0 1"}, recorder->requests);
}

TEST_F(EffectTest, ErrorsNameTheirLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"param float x = 1;\ntechnique T { pas p { } }", "line 2: expected pass"},
        {"\n\nparam colour x;", "line 3: unknown type colour"},
        {"param float2 x = 1 2 3;", "line 1: too many values"},
        {"technique T { pass p { Fog = 1; } }", "line 1: unknown state Fog"},
        {"technique T { pass p { ZFunc = Sometimes; } }", "line 1: unknown value Sometimes"},
        {"technique T { pass p { vertex = none; } }", "line 1: unknown shader none"},
        {"vertex v { if (true) {", "line 1: open body"},
        {"#include \"lost.fx\"", "line 1: cannot include lost.fx"},
        {"#include \"bad.fx\"", "bad.fx, line 2: unknown word nonsense"},
        {"#include \"self.fx\"", "line 1: no technique"},
        {"param float x;", "line 1: no technique"},
        {"technique T {", "line 1: unexpected end"},
    };
    // The word stands on the second line of the included file, and the message must name that file
    // and its own line, not the line of the include.
    files.texts["bad.fx"] = "\nnonsense";
    // Including itself has to come to an end: the result is the plain complaint about a missing
    // technique, not an endless descent.
    files.texts["self.fx"] = "#include \"self.fx\"";
    for (auto [text, expected] : cases) {
        EXPECT_FALSE(Make(text));
        EXPECT_EQ(expected, errors);
    }
    EXPECT_FALSE(Make("vertex v {\n return nothing; }\npixel p { return v_color; }\ntechnique T { pass p { vertex = v; "
                      "pixel = p; } }"));
    EXPECT_NE(std::string::npos, errors.find(":2(")) << errors;
}

}
