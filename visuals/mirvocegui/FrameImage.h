#pragma once

#include <CEGUI/BasicImage.h>

#include <vector>

namespace Kesk::Vorxen::MirvoCEGUI {

// A picture whose corners keep their size when it is stretched. Imagesets name it with type="Frame" and
// cut="left top right bottom", the widths of its edges.
class FrameImage : public CEGUI::BasicImage {
public:
    explicit FrameImage(const CEGUI::String& name) : BasicImage(name) {}
    explicit FrameImage(const CEGUI::XMLAttributes& attributes);

    void render(CEGUI::GeometryBuffer& buffer, const CEGUI::Rectf& area, const CEGUI::Rectf* clip,
        const CEGUI::ColourRect& colours) const override;

private:
    float left = 0, top = 0, right = 0, bottom = 0;
    std::vector<BasicImage> pieces; // row by row
};

}
