/*
 * Compiles an effect's text into parameters, techniques and linked shader programs in a single
 * pass. Declarations add to the effect or to pieces of GLSL text; when a technique's pass names
 * its shaders, GetShader joins the pieces collected so far and Link connects the program with the
 * parameters. Parameters, varyings, functions and shader bodies must therefore stand before the
 * technique that uses them. All reading goes through one text and one position, which an include
 * swaps for a while. The first mistake throws an Error, which D3DXCreateEffect turns into a
 * message and an empty result.
 */
#include "base/StringUtil.h"
#include "platform/device/D3DX.h"
#include "platform/device/EffectStates.h"
#include "platform/device/GlContext.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <set>

namespace Kesk {

// Ties a type's name in effects to its GLSL name and its size. The size counts values of four
// bytes, so an int has 1 as well, and a texture has 0 because it stores no value.
struct ParameterType {
    const char* name;
    EffectParameter::Type type;
    const char* glsl;
    int floats;
};

static constexpr ParameterType parameterTypes[] = {
    {"int", EffectParameter::Type::Int, "int", 1},
    {"float", EffectParameter::Type::Float, "float", 1},
    {"float2", EffectParameter::Type::Float2, "vec2", 2},
    {"float3", EffectParameter::Type::Float3, "vec3", 3},
    {"float4", EffectParameter::Type::Float4, "vec4", 4},
    {"matrix", EffectParameter::Type::Matrix, "mat4", 16},
    {"texture", EffectParameter::Type::Texture, "sampler2D", 0},
};

// Reads an effect's text from top to bottom and makes its shaders on the way.
class EffectReader {
public:
    EffectReader(IDirect3DDevice9& device, std::span<const D3DXMACRO> macros, ID3DXInclude* include,
        const com_ptr<ID3DXEffectPool>& pool)
        : device(device), macros(macros), include(include), pool(pool), effect(new ID3DXEffect(device)) {}

    com_ptr<ID3DXEffect> Read(std::string_view file) {
        ReadFile(file);
        if (effect->techniques.empty()) Refuse("no technique");
        // The pointer is taken only now, since adding another technique could move the earlier
        // ones.
        effect->technique = &effect->techniques[0];
        return effect;
    }

    struct Error {
        std::string text;
    };

private:
    // One body can become several shaders, one for each kind, made when a pass first asks for it.
    struct Body {
        std::string text;
        std::map<IDirect3DShader9::Kind, com_ptr<IDirect3DShader9>> shaders;
    };

    // The line is that of the reading position, counted from 1 within the current file.
    // ReadInclude puts the file's name in front, once for each level of nesting.
    [[noreturn]] void Refuse(const std::string& reason) const {
        std::string_view before = text.substr(0, position);
        throw Error{Format("line %d: %s", 1 + std::ranges::count(before, '\n'), reason)};
    }

    // Swaps in another text and afterwards goes on where the outer one stopped. The text is only
    // viewed, so its owner must keep it until this returns.
    void ReadFile(std::string_view file) {
        std::string_view outerText = std::exchange(text, file);
        size_t outerPosition = std::exchange(position, 0);
        while (Skip()) ReadDeclaration();
        text = outerText;
        position = outerPosition;
    }

    // Moves behind blanks and comments; false at the end.
    bool Skip() {
        for (;;) {
            position = std::min(text.find_first_not_of(" \t\r\n", position), text.size());
            std::string_view rest = text.substr(position);
            // A comment without an end runs to the end of the text instead of failing.
            if (rest.starts_with("//")) position = std::min(text.find('\n', position), text.size());
            else if (rest.starts_with("/*")) position = std::min(text.find("*/", position), text.size() - 2) + 2;
            else return !rest.empty();
        }
    }

    // A word, a text between quotation marks, or a single sign.
    std::string Next() {
        if (!Skip()) Refuse("unexpected end");
        size_t begin = position;
        if (text[begin] == '"') {
            position = text.find('"', begin + 1);
            if (position == text.npos) Refuse("open text");
            return std::string(text.substr(begin + 1, position++ - begin - 1));
        }
        // Point, minus and plus belong to words, so "-1.5" is one word, and so is "a-b".
        auto inWord = [](char c) { return std::isalnum(uint8_t(c)) || c == '_' || c == '.' || c == '-' || c == '+'; };
        while (position < text.size() && inWord(text[position])) ++position;
        // A sign that can't be in a word is returned alone; without this step the position would
        // stay and the callers would loop forever.
        if (position == begin) ++position;
        std::string word(text.substr(begin, position - begin));
        // Macros replace whole words, and the replacement isn't searched again. Texts in quotation
        // marks have already returned above, and ReadBody copies its text without coming here, so
        // neither is changed.
        auto macro = std::ranges::find(macros, word, &D3DXMACRO::first);
        return macro == macros.end() ? word : macro->second;
    }

    // Compares the text itself, before macros. If the sign differs, only blanks and comments are
    // passed and the next call sees the same sign.
    bool Take(char sign) {
        bool found = Skip() && text[position] == sign;
        position += found;
        return found;
    }

    void Expect(char sign) {
        if (!Take(sign)) Refuse(Format("expected \"%c\"", sign));
    }

    void ReadDeclaration() {
        std::string word = Next();
        if (word == "#") ReadInclude();
        else if (word == "param") ReadParameter(false);
        else if (word == "shared" && Next() == "param") ReadParameter(true);
        else if (word == "varying") ReadVarying();
        else if (word == "functions") functions += ReadBody();
        else if (word == "vertex") ReadShader(vertexBodies);
        else if (word == "pixel") ReadShader(pixelBodies);
        else if (word == "technique") ReadTechnique();
        else Refuse("unknown word " + word);
    }

    void ReadInclude() {
        if (Next() != "include") Refuse("expected include");
        std::string name = Next();
        // The name is noted before the file is read, so files that include each other come to an
        // end.
        if (!included.insert(name).second) return;
        std::optional<std::string> file = include ? include->Open(name) : std::nullopt;
        if (!file) Refuse("cannot include " + name);
        try {
            ReadFile(*file);
        } catch (Error& error) { throw Error{name + ", " + error.text}; }
        include->Close();
    }

    const ParameterType& ReadType() {
        std::string name = Next();
        auto type = std::ranges::find(parameterTypes, name, &ParameterType::name);
        if (type == std::end(parameterTypes)) Refuse("unknown type " + name);
        return *type;
    }

    void ReadParameter(bool shared) {
        const ParameterType& type = ReadType();
        auto parameter = std::make_shared<EffectParameter>();
        parameter->type = type.type;
        parameter->name = Next();
        int count = 1;
        std::string size;
        if (Take('[')) {
            count = std::clamp(StringUtil::ToInt(Next()), 1, 256);
            size = Format("[%d]", count);
            Expect(']');
        }
        // A float4 with [3] gets 4 * 3 * 4 = 48 bytes, a matrix 64. The values start as zero, and
        // ReadValues may fill fewer than there is room for.
        parameter->value.resize(size_t(type.floats) * count * 4);
        if (Take(':')) parameter->semantic = Next();
        parameter->annotations = ReadAnnotations();
        if (Take('=')) ReadValues(*parameter);
        Expect(';');
        if (effect->GetParameterByName(parameter->name)) Refuse("second parameter " + parameter->name);
        if (shared && pool) {
            // The first effect to declare a shared parameter puts it into the pool; later ones
            // take that object, and the values, semantic and annotations of their own declaration
            // are dropped. Type and size must agree, as all of them use the same bytes.
            auto& common = pool->parameters.try_emplace(parameter->name, parameter).first->second;
            if (common->type != parameter->type || common->value.size() != parameter->value.size())
                Refuse("another type is shared as " + parameter->name);
            parameter = common;
        }
        effect->parameters.push_back(parameter);
        uniforms += Format("uniform %s %s%s;\n", type.glsl, parameter->name, size);
    }

    void ReadValues(EffectParameter& parameter) {
        // Stops before the semicolon, which ReadParameter takes. A texture has no bytes, so any
        // value for it is refused.
        for (size_t place = 0; Skip() && text[position] != ';'; place += 4) {
            std::string number = Next();
            if (place >= parameter.value.size()) Refuse("too many values");
            uint32_t bits =
                parameter.type == EffectParameter::Type::Int ? uint32_t(StringUtil::ToInt(number)) : FloatBits(number);
            std::memcpy(&parameter.value[place], &bits, 4);
        }
    }

    static uint32_t FloatBits(const std::string& number) {
        return std::bit_cast<uint32_t>(StringUtil::ToFloat(StringUtil::FromUtf8(number)));
    }

    EffectAnnotations ReadAnnotations() {
        EffectAnnotations result;
        if (!Take('<')) return result;
        while (!Take('>')) {
            std::string name = Next();
            Expect('=');
            result[name] = Next();
            // The semicolon may be missing. A name that comes twice keeps its last value.
            Take(';');
        }
        return result;
    }

    void ReadVarying() {
        const ParameterType& type = ReadType();
        // Kept without a direction, one on each line: GetShader puts "out" before it for the
        // vertex shader and "in" for the pixel shader, so both sides always match.
        varyings += Format("%s %s;\n", type.glsl, Next());
        Expect(';');
    }

    // What stands between braces, with its line for the compiler's messages.
    std::string ReadBody() {
        Expect('{');
        size_t begin = position;
        for (int depth = 1; depth; ++position) {
            if (position == text.size()) Refuse("open body");
            // Counts braces without regard to comments, so a brace in a comment needs its partner
            // too. The loop ends just behind the closing brace, which the - 1 below leaves out.
            depth += (text[position] == '{') - (text[position] == '}');
        }
        auto line = 1 + std::ranges::count(text.substr(0, begin), '\n');
        return Format("\n#line %d\n", line) + std::string(text.substr(begin, position - begin - 1));
    }

    void ReadShader(std::map<std::string, Body>& bodies) {
        std::string name = Next();
        // A second body with the same name replaces the first along with its finished shaders;
        // passes that were read before keep theirs.
        bodies[name] = {ReadBody(), {}};
    }

    void ReadTechnique() {
        // The braces make sure that the name is read before the annotations; arguments in round
        // brackets would have no fixed order.
        EffectTechnique technique{Next(), ReadAnnotations(), {}};
        Expect('{');
        while (!Take('}')) {
            if (Next() != "pass") Refuse("expected pass");
            EffectPass pass;
            pass.name = Next();
            pass.annotations = ReadAnnotations();
            ReadPass(pass);
            technique.passes.push_back(std::move(pass));
        }
        effect->techniques.push_back(std::move(technique));
    }

    void ReadPass(EffectPass& pass) {
        std::string vertex = "null", pixel = "null";
        Expect('{');
        while (!Take('}')) {
            std::string name = Next();
            if (name == "vertex" || name == "pixel") {
                Expect('=');
                pass.setsShaders = true;
                (name == "vertex" ? vertex : pixel) = Next();
            } else pass.states.push_back(ReadState(name));
            Expect(';');
        }
        // Shaders are fetched only after the whole pass is read, because the alpha test may be
        // switched on behind the line that names the pixel shader, and it decides which kind is
        // made.
        bool testsAlpha = std::ranges::any_of(pass.states, [](const EffectState& state) {
            return state.kind == EffectState::Render && state.type == D3DRS_ALPHATESTENABLE && state.value;
        });
        pass.vertex = GetShader(IDirect3DShader9::Vertex, vertex);
        pass.pixel = GetShader(testsAlpha ? IDirect3DShader9::TestedPixel : IDirect3DShader9::Pixel, pixel);
        if (!pass.vertex != !pass.pixel) Refuse("a pass needs both shaders or none");
        if (pass.vertex) return Link(pass);
        // Without shaders there is no program to ask, so each texture declared so far gets a stage
        // in order of declaration: the first 0, the second 1.
        for (int stage = 0; auto& parameter : effect->parameters)
            if (parameter->type == EffectParameter::Type::Texture) pass.textures.push_back({parameter.get(), stage++});
    }

    EffectState ReadState(const std::string& name) {
        const EffectStateName* state = FindEffectState(name);
        if (!state) Refuse("unknown state " + name);
        int stage = 0;
        if (Take('[')) {
            stage = StringUtil::ToInt(Next());
            Expect(']');
        }
        Expect('=');
        uint32_t value = 0;
        // Joins values by their bits: "Red | Green | Blue" gives 1 | 2 | 4 = 7. Without a number
        // in square brackets the stage is 0.
        do value |= ReadStateValue(*state);
        while (Take('|'));
        return {state->kind, stage, state->type, value};
    }

    uint32_t ReadStateValue(const EffectStateName& state) {
        std::string word = Next();
        for (auto [name, value] : state.values)
            if (word == name) return value;
        if (!std::isdigit(uint8_t(word[0])) && word[0] != '-') Refuse("unknown value " + word);
        // The point decides how a number is stored: "1" gives 1, while "1.0" gives the float's
        // bits, 0x3F800000. States that hold a float must be written with a point.
        return word.find('.') == word.npos ? StringUtil::ToUInt(word) : FloatBits(word);
    }

    com_ptr<IDirect3DShader9> GetShader(IDirect3DShader9::Kind kind, const std::string& name) {
        if (name == "null") return {};
        bool isVertex = kind == IDirect3DShader9::Vertex;
        auto& bodies = isVertex ? vertexBodies : pixelBodies;
        auto body = bodies.find(name);
        if (body == bodies.end()) Refuse("unknown shader " + name);
        // The empty entry made here is filled below, so passes that share a body and a kind share
        // one shader.
        com_ptr<IDirect3DShader9>& shader = body->second.shaders[kind];
        if (shader) return shader;

        std::string source = uniforms, errors;
        for (std::string_view rest = varyings; !rest.empty(); rest.remove_prefix(rest.find('\n') + 1))
            source += (isVertex ? "out " : "in ") + std::string(rest.substr(0, rest.find('\n') + 1));
        source += functions + (isVertex ? "\nvec4 Vertex() {" : "\nvec4 Pixel() {") + body->second.text + "}\n";
        shader = device.CreateShader(kind, source, errors);
        if (!shader) throw Error{name + ": " + errors};
        return shader;
    }

    void Link(EffectPass& pass) {
        std::string errors;
        pass.program = pass.pixel->GetProgram(*pass.vertex, errors);
        if (!pass.program) Refuse(errors);
        int stage = 0;
        // A stage is counted for every texture of the effect, used or not, so a texture keeps its
        // stage in all linked passes that follow the same declarations. If the second of three is
        // unused, the others have 0 and 2. A place of -1 means that the program doesn't use the
        // parameter, and it is left out.
        for (auto& parameter : effect->parameters) {
            bool isTexture = parameter->type == EffectParameter::Type::Texture;
            int place = glGetUniformLocation(pass.program->program, parameter->name.c_str());
            if (place >= 0 && isTexture) {
                // glUniform1i writes to the program in use, so this one must be made current
                // first.
                device.UseProgram(*pass.program);
                glUniform1i(place, stage);
                // The plain pointer stays valid because the effect's own list holds the parameter.
                pass.textures.push_back({parameter.get(), stage});
            } else if (place >= 0) pass.values.push_back({parameter.get(), place});
            stage += isTexture;
        }
    }

    IDirect3DDevice9& device;
    std::span<const D3DXMACRO> macros;
    ID3DXInclude* include;
    com_ptr<ID3DXEffectPool> pool;
    com_ptr<ID3DXEffect> effect;

    std::string_view text;
    size_t position = 0;
    std::set<std::string> included; // each file counts once
    std::string uniforms, varyings, functions;
    std::map<std::string, Body> vertexBodies, pixelBodies;
};

com_ptr<ID3DXEffectPool> D3DXCreateEffectPool() { return MakeCounted<ID3DXEffectPool>(); }

com_ptr<ID3DXEffect> D3DXCreateEffect(IDirect3DDevice9& device, std::string_view text,
    std::span<const D3DXMACRO> macros, ID3DXInclude* include, const com_ptr<ID3DXEffectPool>& pool,
    std::string& errors) {
    try {
        return EffectReader(device, macros, include, pool).Read(text);
    } catch (const EffectReader::Error& error) {
        // On success the caller's text stays as it was, so the empty result is the sign of
        // failure, not the text.
        errors = error.text;
        return {};
    }
}

}
