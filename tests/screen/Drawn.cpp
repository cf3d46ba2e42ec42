#include "tests/screen/Drawn.h"

#include "graphics/NamedPicture.h"
#include "graphics/implementation/Render.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>
#include <regex>
#include <sstream>

namespace Kesk::Tests {

using Graphics::DrawCall;

static std::map<std::string, Graphics::NamedPicture> ReadPictures() {
    std::map<std::string, Graphics::NamedPicture> pictures;
    for (const auto& entry : std::filesystem::directory_iterator(SourceFolder() / "data/ui2/Images")) {
        if (entry.path().extension() != ".imageset") continue;
        const std::string file = ReadFile(entry.path());
        const std::regex image("Image name=\"(.*?)\"");
        for (std::sregex_iterator found(file.begin(), file.end(), image), end; found != end; ++found) {
            const std::string name = entry.path().stem().string() + '/' + found->str(1);
            pictures[name] = *Graphics::FindPicture(StringUtil::ToWide(name));
        }
    }
    return pictures;
}

static std::string GetName(const Graphics::ITexture& sheet, const Math::Rect& piece) {
    static const auto pictures = ReadPictures();
    const float x = (piece.left + piece.right) / 2, y = (piece.top + piece.bottom) / 2;
    for (const auto& [name, picture] : pictures) {
        const Math::Rect& area = picture.area;
        if (!StringUtil::EqualNoCase(picture.file, sheet.GetInfo().source) || x < area.left || x > area.right ||
            y < area.top || y > area.bottom)
            continue;
        bool isColumn = std::abs(piece.Height() - area.Height()) < 1 && piece.Width() < area.Width() - 1;
        return isColumn ? name + Format("+%.0f", piece.left - area.left) : name;
    }
    return StringUtil::ToUtf8(sheet.GetInfo().source);
}

// Of its letters, without their outline and shadow.
static std::string GetColor(Graphics::IText& text) {
    const auto texture = text.GetTexture();
    const auto locked = texture->Lock();
    std::array<uint32_t, 3> brightest{};
    for (int y = 0; y < int(text.GetHeight()); ++y)
        for (int x = 0; x < int(text.GetWidth()); ++x) {
            const uint32_t pixel = reinterpret_cast<const uint32_t*>(locked.bits + y * locked.pitch)[x];
            const std::array now{pixel >> 16 & 255, pixel >> 8 & 255, pixel & 255};
            if (std::reduce(now.begin(), now.end()) > std::reduce(brightest.begin(), brightest.end())) brightest = now;
        }
    texture->Unlock();
    std::string color = " #";
    for (int shift = 16; uint32_t part : brightest) {
        const uint32_t tint = text.GetColors()[0] >> shift & 255;
        color += "0123456789ABCDEF"[(part * tint / 255 + 8) / 17];
        shift -= 8;
    }
    return color;
}

struct NotingRender : Graphics::Render {
    explicit NotingRender(Graphics::IGraphics& graphics) : Render(graphics, {}) {}

    void Draw(const DrawCall& call) override {
        const Graphics::ITexture* sheet = call.texture ? call.texture.Get() : call.material->GetTexture("diffuse_tex");
        if (call.quads.empty() || !sheet) return;
        const float width = float(sheet->GetInfo().width), height = float(sheet->GetInfo().height);
        Drawn drawn{{}, {1e9f, 1e9f, -1e9f, -1e9f}};
        std::string last;
        for (size_t i = 0; i < call.quads.size(); ++i) {
            const auto &vertex = call.quads[i], &opposite = call.quads[i | 2];
            const auto at = Math::Vector4{vertex.x, vertex.y, 0, 1} * (call.world ? *call.world : Math::Matrix4());
            drawn.place = {std::min(drawn.place.left, at.x), std::min(drawn.place.top, at.y),
                std::max(drawn.place.right, at.x), std::max(drawn.place.bottom, at.y)};
            if (i % 4 || !(vertex.color >> 24)) continue;
            std::string name =
                GetName(*sheet, {vertex.u * width, vertex.v * height, opposite.u * width, opposite.v * height});
            if (name != last || name.find('+') != name.npos) drawn.what += (last.empty() ? "" : " ") + name;
            last = name;
        }
        if (!last.empty()) all.push_back(drawn);
    }
    void DrawObject(Graphics::IText& text, DrawCall call) override {
        Note('"' + StringUtil::ToUtf8(text.GetText()) + '"' + GetColor(text), call);
    }
    void DrawObject(const Graphics::IText2::Geometry& text, DrawCall call) override {
        if (!text.quads.empty()) Note(Format("%d letters", text.quads.size()), call);
    }
    void Note(const std::string& text, const DrawCall& call) {
        const auto& at = call.world->m[3];
        all.push_back({text, {at[0], at[1], at[0], at[1]}});
    }

    std::vector<Drawn> all;
};

std::vector<Drawn> ReadDrawn(GameScreen& screen, const std::function<void()>& draw) {
    NotingRender notes(*screen.graphics);
    auto* const render = std::exchange(screen.system.render, &notes);
    draw();
    screen.system.render = render;
    return notes.all;
}

void ExpectDrawn(const std::vector<Drawn>& drawn, const std::string& name, std::source_location test) {
    std::string lines, all, expectedAll;
    for (const auto& [what, place] : drawn) {
        lines += Format("%.0f %.0f %.0f %.0f %s\n", place.left, place.top, place.Width(), place.Height(), what.c_str());
        all += what + '\n';
    }
    WriteFile(PictureFolder() / (name + ".txt"), lines);

    std::istringstream file(
        ReadFile(SourceFolder() / std::filesystem::path(test.file_name()).parent_path() / "shown" / (name + ".txt")));
    std::vector<Math::Rect> places;
    std::string what;
    for (float x, y, width, height; std::getline(file >> x >> y >> width >> height >> std::ws, what);) {
        places.push_back({x, y, x + width, y + height});
        expectedAll += what + '\n';
    }
    ASSERT_EQ(all, expectedAll) << "in " << name;
    for (size_t i = 0; i < drawn.size(); ++i) {
        const float tolerance = 4 + places[i].Width() / 20; // how long a text is depends on its font
        for (auto side : {&Math::Rect::left, &Math::Rect::top, &Math::Rect::right, &Math::Rect::bottom})
            EXPECT_NEAR(drawn[i].place.*side, places[i].*side, tolerance) << drawn[i].what << " in " << name;
    }
}

}
