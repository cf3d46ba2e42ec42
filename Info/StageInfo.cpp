/*
 * Works out the centres of a stage's locations and reads its script and its move map from the
 * resources. MoveMap::Load turns the stored cells into a grid from which FindCell then answers by
 * position.
 */
#include "Info/StageInfo.h"

#include "base/serializer/BinaryStream.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Database::Info {

void StageInfo::FindCenters() {
    LocationCenters.clear();
    // The corners {0, 10, 20, 30} give x = 0 + 20 * 0.5 = 10 and z = 10 + 20 * 0.5 = 20, so the
    // centre is {10, 0, 20}.
    for (auto [x, y, z, w] : Locations)
        LocationCenters.push_back({float(x + (double(z) - x) * 0.5), 0, float(y - (double(y) - w) * 0.5)});
}

void StageInfo::LoadScript() {
    std::string script = Resource::ResourceInstance().Read(ScriptName);
    auto bytes = std::as_bytes(std::span(script));
    ScriptData.assign(bytes.begin(), bytes.end());
    IsScriptLoaded = true;
}

void MoveMap::Load() {
    std::string file = Resource::ResourceInstance().Read(Name);
    Serializer::BinaryStreamReader reader(std::as_bytes(std::span(file)), Name);
    auto width = reader.Read<int32_t>(L"width"), height = reader.Read<int32_t>(L"height");
    // The file counts cells of twice the size, and its last row comes first.
    if (width < 0 || height < 0 || reader.BytesLeft() / sizeof(Cell) / 4 / std::max(width, 1) < size_t(height))
        throw Fail(L"move map %s is shorter than %d x %d", Name, width, height);
    // Doubling both sides makes four cells of each counted one, hence the division by 4 in the
    // length check above.
    Width = 2 * width;
    Height = 2 * height;
    Cells.resize(size_t(Width) * Height);
    for (int row = Height - 1; row >= 0; --row)
        for (int column = 0; column < Width; ++column) {
            Cell& cell = Cells[size_t(row) * Width + column];
            reader(L"WalkLevel", cell.WalkLevel);
            reader(L"FloorType", cell.FloorType);
        }
    Loaded = true;
}

Math::Vector2 MoveMap::GetSize() {
    if (!Loaded) Load();
    return {float(Width) * 3.2f, float(Height) * 4.525f};
}

const MoveMap::Cell* MoveMap::FindCell(float x, float z, int border) const {
    float column = std::trunc(x * 0.3125f), row = std::trunc(z * 0.22099447f); // 1 / 3.2 and 1 / 4.525
    // Compared as floats before the conversion, since a negative, huge or NaN value has no valid
    // index. For x = 10 and z = 10 the cell is column 3, row 2.
    bool inside = column >= float(border) && column < float(Width) && row >= float(border) && row < float(Height);
    return inside ? &Cells[size_t(row) * size_t(Width) + size_t(column)] : nullptr;
}

}
