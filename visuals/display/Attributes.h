#pragma once

#include "base/xml/Parser.h"
#include "visuals/display/Figure.h"

#include <array>
#include <sstream>

// What the files of figures, stages and effects have in common.
namespace Kesk::Vorxen::Display {

inline std::wstring Folder(const std::wstring& file) { return file.substr(0, file.rfind(L'/') + 1); }

// Parted by blanks; those that are missing are 0.
template <size_t count> std::array<float, count> Numbers(const Xml::Element& element, const wchar_t* attribute) {
    const char* text = element.Find(attribute);
    std::istringstream stream(text ? text : "");
    std::array<float, count> numbers{};
    for (float& number : numbers) stream >> number;
    return numbers;
}

inline Math::Vector2 Pair(const Xml::Element& element, const wchar_t* attribute) {
    auto [x, y] = Numbers<2>(element, attribute);
    return {x, y};
}

// Written as "#ffba45".
inline Math::Vector3 Color(const Xml::Element& element, const wchar_t* attribute, Math::Vector3 otherwise) {
    const char* text = element.Find(attribute);
    if (!text || *text != '#') return otherwise;
    unsigned long rgb = std::strtoul(text + 1, nullptr, 16);
    return Math::Vector3{float(rgb >> 16 & 255), float(rgb >> 8 & 255), float(rgb & 255)} * (1 / 255.0f);
}

// A piece of a sheet, given in pixels as x, y, width and height.
inline Picture Cut(const com_ptr<IDirect3DTexture9>& sheet, std::array<float, 4> box, Math::Vector2 pivot) {
    D3DSURFACE_DESC desc = sheet->GetLevelDesc(0);
    float width = float(desc.Width), height = float(desc.Height);
    return {sheet, {box[0] / width, box[1] / height, (box[0] + box[2]) / width, (box[1] + box[3]) / height},
        {box[2], box[3]}, pivot};
}

}
