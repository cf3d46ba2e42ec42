#pragma once

#include "visuals/display/IStage.h"
#include "visuals/mirvocegui/VirtualTexture.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A file that tells what a preview shows.
struct CharacterRenderData {
    struct Info {
        static constexpr auto TypeName = L"CharacterRenderInfo";
        int32_t RenderPass = 0;
        float Distance = 1;
        std::wstring CharacterPath;
        int32_t Perspective = 1;
        float ZoomCurrent = 1, HeightCurrent = 1;
        Math::Vector3 CharacterDirection, CharacterPosition, CameraPosition, CameraTaget;

        void Fields(auto& f) {
            f(L"RenderPass", RenderPass);
            f.Optional(L"Distance", Distance);
            f(L"CharacterPath", CharacterPath);
            f.Optional(L"Perspective", Perspective);
            f.Optional(L"ZoomCurrent", ZoomCurrent);
            f.Optional(L"HeightCurrent", HeightCurrent);
            f.Optional(L"CharacterDirection", CharacterDirection);
            f.Optional(L"CharacterPosition", CharacterPosition);
            f.Optional(L"CameraPosition", CameraPosition);
            f.Optional(L"CameraTaget", CameraTaget);
        }
    } RenderingInfo;

    struct Animation {
        static constexpr auto TypeName = L"CharacterAnimationInfo";
        std::wstring Animaiton;
        float Delay = 0; // how long it goes on
        int32_t Show = 1;

        void Fields(auto& f) {
            f(L"Animaiton", Animaiton);
            f(L"Delay", Delay);
            f.Optional(L"Show", Show);
        }
    };
    std::map<int32_t, Animation> AnimationTable; // -1 is what it does when nothing else is left to do

    void Fields(auto& f) {
        f(L"RenderingInfo", RenderingInfo);
        f(L"AnimationTable", AnimationTable);
    }
};

// A character in a window of its own: turned, animated, and dressed in items. Without one it is empty.
class CharacterDisplayVirtualTexture : public MirvoCEGUI::VirtualTexture {
public:
    // The size is that of its window, in the widgets' space.
    CharacterDisplayVirtualTexture(Framework::System& system, const std::wstring& name, Math::Vector2 size);

    // In the clothes of its class, looking at the viewer.
    void SetCharacter(int32_t classType, float speed = 1);

    // With the camera and the animations of a file. To be dressed it needs its class, too.
    void LoadRenderInfo(const std::wstring& file);
    void SetClassType(int32_t type) { classType = type; }
    void ClearCharacter() { character.Reset(); }

    // In degrees; at 0 it looks at the viewer.
    void SetRotation(float degrees);
    void SetTurnSpeed(float radiansPerSecond) { turnSpeed = radiansPerSecond; }
    void SetPosition(Math::Vector3 to) {
        if (character) character->SetPosition(to);
    }
    void SetScale(Math::Vector3 to) {
        if (character) character->SetScale(to);
    }
    void SetCamera(Math::Vector3 focus, float height, float zoom) { scene->SetFocus(focus, height, zoom); }

    // With the height and the zoom of the file. Without a target it looks at the focus.
    void MoveCamera(Math::Vector3 focus, Math::Vector3 target);

    // One after the other; the last one goes on.
    void PlayAnimations(const std::vector<std::wstring>& names, float speed = 1);

    // The animations of the file, from this key on, or from the first when it is unknown; -1 goes on where the list
    // was.
    void PlayAnimationList(int key = 0);
    void StopAnimationList() { animationQueue.clear(); } // unused by the game

    // Wears these items and nothing else. Costumes lie over what is worn below them, and one-piece items over more.
    void Equip(const std::vector<uint32_t>& items);

    void Update(float seconds) override;
    void DrawContent() override { scene->Draw(); }

    std::map<int32_t, CharacterRenderData::Animation> animations; // for PlayAnimationList, first as in the file

private:
    struct Step {
        std::wstring animation;
        float seconds = 0; // 0: to its end
        bool shown = true;
        std::optional<int> key = {}; // in the list
    };

    void ChangeAnimation();

    com_ptr<Display::IStage> scene;
    com_ptr<Display::ICharacter> character;
    int32_t classType = 0;
    float fileHeight = 1, fileZoom = 1;

    std::deque<Step> animationQueue;
    int listPosition = 0;
    float animationTime = 0, animationEnd = 0, animationSpeed = 1;
    float rotation = 0, turnSpeed = 0;
};

}
