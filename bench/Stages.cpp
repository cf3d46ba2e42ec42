#define GL_GLEXT_PROTOTYPES
#include "Info/InfoDatabase.h"
#include "bench/Bench.h"
#include "bench/Engine.h"
#include "bench/Hud.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/drawing/Text.h"
#include "runtime/config/Config.h"
#include "stagerenderer/StageRenderer.h"
#include "visuals/display/IStage.h"

#include <SDL_opengl.h>

namespace Kesk::Bench {

using Database::DatabaseInstance, Math::Vector3, StringUtil::Hash;

namespace {

constexpr float Frame = 1 / 60.0f;

constexpr const char* VertexShader = R"(#version 330 core
layout(location = 0) in vec3 place;
layout(location = 1) in vec4 color;
layout(location = 2) in vec2 texel;
uniform mat4 matrix;
out vec4 v_color;
out vec2 v_texel;
void main() {
    v_color = vec4(color.rgb * color.a, color.a);
    v_texel = texel;
    gl_Position = matrix * vec4(place, 1);
})";

// The quads of a scene's last frame, with its pictures, trilinear.
class BareScene {
public:
    explicit BareScene(Display::IStage& scene) : quads(scene.GetQuads()) {
        for (const auto& batch : quads.batches)
            if (batch.sheet && !textures.contains(batch.sheet)) Copy(*batch.sheet);
        window.DrawWith([&] {
            using Vertex = Display::Quads::Vertex;
            BareWindow::UseProgram(VertexShader);
            int program = 0;
            glGetIntegerv(GL_CURRENT_PROGRAM, &program);
            glUniformMatrix4fv(glGetUniformLocation(program, "matrix"), 1, false, scene.GetCamera().GetMatrix().m[0]);
            glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(Vertex), nullptr);
            glVertexAttribPointer(1, GL_BGRA, GL_UNSIGNED_BYTE, true, sizeof(Vertex), (void*)offsetof(Vertex, color));
            glVertexAttribPointer(2, 2, GL_FLOAT, false, sizeof(Vertex), (void*)offsetof(Vertex, u));
        });
    }

    void Draw() {
        window.DrawWith([&] {
            auto bytes = std::as_bytes(std::span(quads.vertices));
            glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(bytes.size()), bytes.data(), GL_STREAM_DRAW);
            int first = 0;
            for (const auto& batch : quads.batches) {
                glBindTexture(GL_TEXTURE_2D, textures[batch.sheet]);
                glDrawElementsBaseVertex(GL_TRIANGLES, batch.quads * 6, GL_UNSIGNED_SHORT, nullptr, first);
                first += batch.quads * 4;
            }
        });
    }

private:
    void Copy(IDirect3DTexture9& sheet) {
        D3DSURFACE_DESC size = sheet.GetLevelDesc(0);
        std::vector<uint32_t> pixels = sheet.ReadPixels();
        window.DrawWith([&] {
            glGenTextures(1, &textures[&sheet]);
            glBindTexture(GL_TEXTURE_2D, textures[&sheet]);
            glTexImage2D(
                GL_TEXTURE_2D, 0, GL_RGBA8, size.Width, size.Height, 0, GL_BGRA, GL_UNSIGNED_BYTE, pixels.data());
            glGenerateMipmap(GL_TEXTURE_2D);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
        });
    }

    BareWindow window;
    Display::Quads quads;
    std::map<IDirect3DTexture9*, uint32_t> textures;
};

struct Setup {
    const char *name, *asked;
    const wchar_t* stage;
    uint32_t players, monsters;
    Math::Vector2 spread; // of the figures around the middle
    bool glow, hud;
};

// Players run to and fro, or strike the monsters when there are any.
class Play : Graphics::IRasterizer::IQueueListener {
public:
    explicit Play(const Setup& setup) : setup(setup), engine(setup.glow) {
        const auto* stage = DatabaseInstance().stageInfoManager.Retrieve(setup.stage);
        MirvoBase::DisplayDatabase::Instance().LoadStageInfo(stage->Id.hash);
        renderer.emplace(engine.system, stage);
        Random random(1);
        for (uint32_t serial = 1; serial <= setup.players + setup.monsters; ++serial) {
            auto within = [&](float reach) { return serial > 1 ? reach * (float(random.Next(201)) / 100 - 1) : 0; };
            Vector3 at = stage->CameraPosition + Vector3{within(setup.spread.x), 0, within(setup.spread.y)};
            const wchar_t* monster = serial == setup.players + 1 ? L"Colossus" : serial % 2 ? L"Mudgrim" : L"Lampwing";
            if (serial > setup.players)
                renderer->CreateNonPlayer(serial, *DatabaseInstance().npcInfoManager.Retrieve(monster), at, {-1, 0, 0});
            else
                renderer->CreatePlayer(serial, Constants::ClassType((serial - 1) % 7), 1, L"", at, {1, 0, 0}, {}, true);
            if (setup.hud)
                labels.emplace_back(L"ui2/KeskFont/New/ScreenObjectFont.xml|FriendLabel", Format(L"Heron %d", serial));
        }
        renderer->SetLocalPlayer(1);
        renderer->ResetCamera(1);
        if (setup.hud) hud.emplace();
        engine.graphics->GetRasterizer().AddQueueListener(this);
        while (frame < 160) Step(); // all have faded in
        engine.Draw();
    }

    void Measure() {
        BareScene bare(renderer->GetScene());
        auto draw = [&] { Step(), engine.Draw(); };
        Print(setup.name, CompareMedians(draw, [&] { bare.Draw(); }), setup.asked);

        constexpr int Frames = 60;
        auto begin = std::chrono::steady_clock::now();
        double busy = Time([&] {
            for (int i = 0; i < Frames; ++i) draw();
        });
        std::chrono::duration<double> passed = std::chrono::steady_clock::now() - begin;
        std::printf("    %.0f frames a second, %.1f ms of processor time each\n", Frames / passed.count(),
            1000 * busy / Frames);
    }

private:
    void Step() {
        for (uint32_t serial = 1; serial <= setup.players + setup.monsters; ++serial) {
            uint32_t time = frame + serial * 7, action = Hash(setup.monsters ? L"AtkA1" : L"Run");
            auto act = [&](uint32_t what, Vector3 way) {
                renderer->ChangeAction(serial, what, renderer->GetObjectPosition(serial), way, 0);
            };
            if (time % 30) continue;
            Vector3 way{time % 60 ? 1.0f : -1.0f, 0, 0};
            act(Hash(L"Stand"), way);
            act(action, way);
            if (uint32_t victim = setup.players + serial; setup.monsters && serial <= setup.players)
                renderer->ChangeStatus(victim, renderer->GetObjectPosition(victim), way, serial, action, false, 1);
        }
        ++frame;
        renderer->Update(Frame);
        if (hud) hud->Change();
        widgets->Update(Frame);
    }

    void OnRenderQueue() override {
        for (uint32_t serial = 1; serial <= labels.size(); ++serial)
            if (Vector3 at = renderer->GetObjectPointPosition(serial, L"root"); at.x > -0.05f && at.x < 1.05f)
                labels[serial - 1].Draw({std::trunc(at.x * Width), std::trunc(at.y * Height)});
    }

    const Setup& setup;
    Engine engine;
    com_ptr<MirvoCEGUI::IMirvoCEGUI> widgets = MirvoCEGUI::CreateMirvoCEGUI(engine.system);
    std::optional<Mirvo::StageRenderer::StageRenderer> renderer;
    std::optional<Hud> hud;
    std::vector<VorxenUIForCEGUI::Label> labels;
    uint32_t frame = 0;
};

}

void CompareStages() {
    Config::ConfigInstance().Set(L"stagerenderer", L"enableEffect", L"1");
    const Setup setups[] = {
        {"200 moving figures / their quads, bare", "at most 0.75", L"000101", 200, 0, {330, 150}, false, false},
        {"a whole fight / its scene, bare", "at most 1.25", L"000102", 4, 6, {280, 140}, true, true},
        {"a whole square / its scene, bare", "at most 1.0", L"square", 200, 0, {880, 230}, false, true}};
    for (const Setup& setup : setups) Play(setup).Measure();
}

}
