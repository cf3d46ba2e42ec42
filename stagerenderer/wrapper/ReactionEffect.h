#pragma once

#include "stagerenderer/wrapper/IWrapper.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

// What a hit looks like: its effect, the attacker's short stop and the target's flinch, all when the blow lands.
class ReactionEffect : public IWrapper {
public:
    using IWrapper::IWrapper;
    void ChangeStatus(Object& target, const Status& status) override;
    void Update(float seconds) override;
    void Remove(Object& object) override;

private:
    struct PendingReaction {
        uint32_t target;
        Status status;
    };

    void HitByProjectile(Object& target, const ProjectileInfo& projectile, const Status& status);
    void StatusChange(Object& target, Object& cause, const Status& status);
    void Play(const Object& target, const std::wstring& actor, const std::wstring& action, const Object* cause);

    std::vector<PendingReaction> pending;
};

}
