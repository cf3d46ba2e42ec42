/*
 * Declares a wrapper that keeps one circle per tracked object and a list of attack areas that age
 * until they vanish.
 */
#pragma once

#include "stagerenderer/wrapper/IWrapper.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

// For developers: how large objects are, and what a blow covers.
class Diagram : public Tracked<com_ptr<Display::IShape>> {
public:
    using Tracked::Tracked;
    void Add(Object& object) override;
    void Remove(Object& object) override;
    void ChangeAction(Object& character, uint32_t action) override;
    void Moved(float seconds) override;

private:
    struct Area {
        com_ptr<Display::IShape> shape;
        float age = 0;
    };

    // With follow the shape hangs on the object's figure, else it stays where the figure is now.
    void DrawAttackArea(const Object& object, const std::vector<ActionInfo::State>& states, bool follow);

    std::vector<Area> shown;
};

}
