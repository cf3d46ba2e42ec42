/*
 * Compares three ways through the same 20,000 item records: our XML reader, expat alone, and our
 * binary reader. The records are built and written once, to both formats, before any time is
 * taken. Each turn then makes a new reader and reads the whole list.
 */
#include "Info/ItemInfo.h"
#include "base/serializer/BinaryStream.h"
#include "base/serializer/XmlStream.h"
#include "bench/Bench.h"

#include <expat.h>

namespace Kesk::Bench {

void CompareFiles() {
    using Vorxen::Database::Info::ItemInfo;
    std::vector<ItemInfo> items(20000);
    for (size_t i = 0; i < items.size(); ++i) {
        ItemInfo& item = items[i];
        std::wstring number = std::to_wstring(i);
        item.Id = L"IronSword" + number;
        item.Sellers = {L"Smith", L"Merchant"};
        item.Price = uint32_t(7 * i);
        // The low twelve bits, so the patterns start again after 4096 items: item 4097 has 1.
        item.Attributes.bits = uint16_t(i & 0xFFF);
        item.Cooldown = 0.5f;
        item.AnimationPath = L"Scene/figures/props/sword.xml";
        item.DisplayName = L"$Item.IronSword" + number + L"$";
        item.IconName = L"Mirvo/item-sword";
        item.Description = L"$Item.IronSword" + number + L".Description$";
    }
    Serializer::XmlStreamWriter xmlWriter;
    xmlWriter.Write(L"Items", items);
    std::string xml = xmlWriter.Text();
    Serializer::BinaryStreamWriter binaryWriter;
    binaryWriter.Write(L"Items", items);

    // No handlers are set, so this is the cost of parsing alone, with nothing kept.
    auto bare = [&] {
        constexpr size_t PieceSize = 65536; // faster than all at once
        XML_Parser parser = XML_ParserCreate(nullptr);
        // The last piece is flagged as final, which lets expat check that the document is
        // complete. 100,000 bytes would go in as 65,536 and then 34,464.
        for (size_t i = 0; i < xml.size(); i += PieceSize)
            if (!XML_Parse(parser, &xml[i], int(std::min(PieceSize, xml.size() - i)), i + PieceSize >= xml.size()))
                std::abort();
        XML_ParserFree(parser);
    };
    // Takes an rvalue, so that either reader can be passed as a temporary.
    auto read = [&](Stream&& reader) {
        if (reader.Read<std::vector<ItemInfo>>(L"Items").size() != items.size()) std::abort();
    };
    auto fromXml = [&] { read(Serializer::XmlStreamReader(xml)); };
    auto fromBinary = [&] { read(Serializer::BinaryStreamReader(binaryWriter.Bytes())); };
    Print("20,000 items: XML records / bare expat", Compare(10, fromXml, bare), "at most 2");
    Print("20,000 items: XML records / binary records", Compare(10, fromXml, fromBinary), "at least 10");
}

}
