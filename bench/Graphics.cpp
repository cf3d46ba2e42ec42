#include "bench/Bench.h"
#include "graphics/Adapter.h"
#include "graphics/FrameDriver.h"
#include "graphics/IRender.h"
#include "platform/window/Window.h"
#include "runtime/resource/Resource.h"

#define GL_GLEXT_PROTOTYPES
#include <SDL.h>
#include <SDL_opengl.h>
#include <vector>

namespace Kesk::Bench {

using namespace Kesk::Graphics;

namespace {

constexpr int SpriteCount = 2000, Width = 1024, Height = 768;

Math::Rect GetPlace(int sprite) {
    float x = float(sprite * 37 % (Width - 48)), y = float(sprite * 91 % (Height - 48));
    return {x, y, x + 48, y + 48};
}

constexpr const char* VertexShader = R"(#version 330 core
layout(location = 0) in vec3 place;
layout(location = 1) in vec4 color;
layout(location = 2) in vec2 texel;
out vec4 v_color;
out vec2 v_texel;
void main() {
    v_color = color;
    v_texel = texel;
    gl_Position = vec4(place.xy / vec2(512, -384) + vec2(-1, 1), 0, 1);
})";

constexpr const char* PixelShader = R"(#version 330 core
in vec4 v_color;
in vec2 v_texel;
out vec4 color;
uniform sampler2D picture;
void main() { color = texture(picture, v_texel) * v_color; })";

// Draws the sprites with nothing but OpenGL, in a window of its own.
class BareSprites {
public:
    explicit BareSprites(const std::vector<uint32_t>& texels)
        : window(SDL_CreateWindow("", 0, 0, Width, Height, SDL_WINDOW_OPENGL)) {
        EngineContext back;
        context = SDL_GL_CreateContext(window);
        SDL_GL_SetSwapInterval(0);
        uint32_t program = glCreateProgram();
        for (auto [kind, source] : {std::pair(GL_VERTEX_SHADER, VertexShader), {GL_FRAGMENT_SHADER, PixelShader}}) {
            uint32_t shader = glCreateShader(kind);
            glShaderSource(shader, 1, &source, nullptr);
            glCompileShader(shader);
            glAttachShader(program, shader);
        }
        glLinkProgram(program);
        glUseProgram(program);

        uint32_t names[4];
        glGenTextures(1, &names[0]);
        glBindTexture(GL_TEXTURE_2D, names[0]);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 32, 32, 0, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, texels.data());
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glGenVertexArrays(1, &names[1]);
        glBindVertexArray(names[1]);
        glGenBuffers(2, &names[2]);
        glBindBuffer(GL_ARRAY_BUFFER, names[2]);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, names[3]);
        std::vector<uint16_t> indices;
        for (int i = 0; i < SpriteCount; ++i)
            for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(uint16_t(i * 4 + corner));
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
        constexpr int stride = sizeof(Vertex::PositionColorTexture2);
        for (int i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
        glVertexAttribPointer(0, 3, GL_FLOAT, false, stride, nullptr);
        glVertexAttribPointer(1, GL_BGRA, GL_UNSIGNED_BYTE, true, stride, reinterpret_cast<void*>(12));
        glVertexAttribPointer(2, 2, GL_FLOAT, false, stride, reinterpret_cast<void*>(16));
        glEnable(GL_BLEND);
        glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    }

    void Draw() {
        EngineContext back;
        SDL_GL_MakeCurrent(window, context);
        vertices.clear();
        for (int i = 0; i < SpriteCount; ++i)
            for (const auto& vertex : Vertex::MakeQuad(GetPlace(i))) vertices.push_back(vertex);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        glBufferData(
            GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof vertices[0]), vertices.data(), GL_STREAM_DRAW);
        glDrawElements(GL_TRIANGLES, SpriteCount * 6, GL_UNSIGNED_SHORT, nullptr);
        SDL_GL_SwapWindow(window);
        glFinish();
    }

private:
    // Is current again at the end.
    struct EngineContext {
        SDL_Window* window = SDL_GL_GetCurrentWindow();
        SDL_GLContext context = SDL_GL_GetCurrentContext();
        ~EngineContext() { SDL_GL_MakeCurrent(window, context); }
    };

    SDL_Window* window;
    SDL_GLContext context;
    std::vector<Vertex::PositionColorTexture2> vertices;
};

// The same sprites through the whole engine, each with a call of its own.
class EngineSprites : IRasterizer::IQueueListener {
public:
    EngineSprites(IGraphics& graphics, const std::vector<uint32_t>& texels)
        : graphics(graphics), driver(graphics),
          texture(graphics.CreateTexture(
              {.width = 32, .height = 32, .mipLevels = 1, .pixels = {texels.data(), 32, 32, 128}})),
          material(graphics.GetMaterial(L"Shaders/GUI/Materials.xml|Sprite")) {
        graphics.GetRasterizer().AddQueueListener(this);
    }

    void Draw() {
        graphics.GetRasterizer().RenderFrame(false);
        glFinish();
    }

private:
    void OnRenderQueue() override {
        for (int i = 0; i < SpriteCount; ++i)
            graphics.GetRender().Draw(
                {.quads = Vertex::MakeQuad(GetPlace(i)), .material = material, .texture = texture});
    }

    IGraphics& graphics;
    FrameDriver driver;
    com_ptr<ITexture> texture;
    com_ptr<IMaterial> material;
};

}

void CompareSprites() {
    Resource::ResourceInstance().AddSearchPath(L"data");
    Platform::Window window(L"bench", Width, Height);
    Adapter& adapter = Config2::Instance().GetAdapter(0);
    for (const wchar_t* name : {L"FullScreen", L"LockToRefreshRate", L"Glow"}) adapter.SetProperty(name, 0);
    com_ptr<IGraphics> graphics = CreateGraphics(adapter, window);

    std::vector<uint32_t> texels;
    for (uint32_t i = 0; i < 1024; ++i) texels.push_back((i % 32 * 8) << 24 | 0x80FF00 | i / 32 * 8);
    EngineSprites engine(*graphics, texels);
    BareSprites bare(texels);
    auto repeat = [](auto& sprites) {
        return [&] {
            for (int i = 0; i < 3; ++i) sprites.Draw();
        };
    };
    Print("2000 sprites: the engine to bare OpenGL", Compare(15, repeat(engine), repeat(bare)), "at most 1.3");
}

}
