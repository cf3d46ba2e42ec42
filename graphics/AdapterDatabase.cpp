/*
 * Reads settings for the card from an XML file into the adapter's tables. General tables are taken
 * as they come; a group applies once one of its vendors and one of its cards match, and the first
 * suitable profile ends the reading. The document order therefore matters, both between groups and
 * inside them. Later values overwrite earlier ones of the same name, which lets a profile refine
 * the general tables.
 */
#include "base/xml/Parser.h"
#include "graphics/Adapter.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Graphics {

namespace {

// Windows before NT would be 0.
constexpr int OperatingSystem = 1;

// The order must follow Adapter::Table, whose values index this array. The null entry is Chosen,
// which no file can fill directly; ApplyProfile and SetProperty do that.
constexpr const wchar_t* TableNames[] = {
    L"Device", L"Recommended", nullptr, L"Custom", L"Low", L"Medium", L"High", L"Ultra"};

// A missing attribute is the element's text.
std::wstring Read(const Xml::Element& element, const wchar_t* attribute) {
    return element.Find(attribute) ? element.Get(attribute) : element.GetText();
}

bool HasID(const Xml::Element& element, uint32_t ours) {
    if (StringUtil::ToUInt(Read(element, L"ID")) != ours) return false;
    Log(Level::Info, L"Found %s id=%x, name=%s", element.GetName(), ours, Read(element, L"Name"));
    return true;
}

Adapter::Notice ReadNotice(const Xml::Element& element) {
    Adapter::Notice found{StringUtil::ToInt(Read(element, L"Failed")), Read(element, L"Message")};
    Log(Level::Info, L"Found a custom %s for the graphics card, message=%s", StringUtil::ToLower(element.GetName()),
        found.message);
    return found;
}

// Our value stands on the left: function 2 with ours 5 and given 6 is true. An unknown function
// gives false, so the element is passed over.
bool Compare(int function, uint64_t ours, uint64_t given) {
    switch (function) {
    case 0: return true;
    case 1: return false;
    case 2: return ours < given;
    case 3: return ours <= given;
    case 4: return ours == given;
    case 5: return ours != given;
    case 6: return ours >= given;
    case 7: return ours > given;
    }
    Log(Level::Warning, L"incorrect comparison function id, id=%d", function);
    return false;
}

}

uint64_t ParseVersion(const std::wstring& text) {
    uint64_t version = 0;
    int position = 0;
    // Four rounds run even for a shorter text, so the first number still lands in the top 16 bits
    // and versions compare as plain integers.
    for (int part = 0; part < 4; ++part) {
        std::wstring number = position < 0 ? L"" : StringUtil::Tokenize(text, L".", position);
        // The cast keeps a large part from spilling into its neighbour: 70000 is reduced to 4464.
        version = version << 16 | uint16_t(StringUtil::ToInt(number));
    }
    return version;
}

void Adapter::ReadDeviceDatabase(const std::wstring& file) {
    auto document = Resource::ResourceInstance().Load(file, [&](std::string_view bytes) {
        auto read = std::make_unique<Xml::Parser>(bytes, file);
        const Xml::Element& root = *read->GetRoot().begin();
        // A root without children is accepted as having nothing to set. Otherwise at least one
        // General or Group is required.
        bool isKnown = root.begin() == root.end();
        for (const Xml::Element& element : root) isKnown |= element.Is(L"General") || element.Is(L"Group");
        if (!isKnown) throw Fail<FileIO::DamagedFileException>(L"%s has no settings", file);
        return read;
    });
    bool hasNotice = false;
    for (const Xml::Element& element : *document->GetRoot().begin()) {
        if (element.Is(L"General")) ReadTables(element);
        // Returning here also skips any General that follows the matching group. The notice flag
        // lives outside the loop, so a notice from an earlier group is kept.
        if (element.Is(L"Group") && ReadGroup(element, hasNotice)) return;
    }
}

void Adapter::ReadTables(const Xml::Element& element) {
    for (const Xml::Element& child : element)
        for (int table = 0; table < TableCount; ++table) {
            // The null check has to come before the name is compared.
            if (!TableNames[table] || !child.Is(TableNames[table])) continue;
            // Attributes are collected first, so a child element with the same name replaces the
            // attribute's value.
            std::map<std::wstring, std::wstring> values = child.GetAttributes();
            for (const Xml::Element& entry : child)
                values[entry.GetName()] = entry.Get(L"value"); // the options tool's form
            for (const auto& [name, value] : values) {
                // A recommendation needs a device value, since GetProperty throws for a name
                // without a limit. Device entries must thus be detected or read beforehand.
                if (table == Recommended && !tables[DeviceValues].contains(name)) throw Fail(L"%s", name);
                tables[table][name] = StringUtil::ToInt(value);
            }
        }
}

// Gives true when the group's profile was taken.
bool Adapter::ReadGroup(const Xml::Element& group, bool& hasNotice) {
    // One match among several vendors or cards is enough. Notices and profiles standing before
    // both matches are skipped, so the ids belong at the top of the group.
    bool isVendor = false, isCard = false;
    for (const Xml::Element& element : group) {
        if (element.Is(L"Vendor")) isVendor |= HasID(element, identifier.VendorId);
        else if (element.Is(L"Card")) isCard |= HasID(element, identifier.DeviceId);
        else if (!isVendor || !isCard) continue;
        else if (element.Is(L"Notice") && !hasNotice && IsMeant(element)) {
            notice = ReadNotice(element);
            hasNotice = true;
        } else if (element.Is(L"Profile") && IsMeant(element)) {
            // The profile brings its own failure code and message, which Validate checks later.
            // Returning at once leaves the rest of the group unread.
            profile = ReadNotice(element);
            ReadTables(element);
            return true;
        }
    }
    return false;
}

bool Adapter::IsMeant(const Xml::Element& element) const {
    auto number = [&](const wchar_t* name) { return StringUtil::ToInt(Read(element, name)); };
    // Driver and system must both fit. DriverFunc 2 with Driver 6.14.10.6000, for instance, means
    // drivers older than that version.
    return Compare(number(L"DriverFunc"), identifier.DriverVersion, ParseVersion(Read(element, L"Driver"))) &&
           Compare(number(L"OSFunc"), OperatingSystem, number(L"OS"));
}

}
