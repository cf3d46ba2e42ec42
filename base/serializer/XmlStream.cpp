/*
 * Writes keyed data as XML text and reads them back. The writer appends to one string as the calls
 * come, indented by the number of open records. The reader has the whole document parsed into a
 * tree first and keeps a stack of records, the last of which answers a key. Enter pushes a record
 * and Leave pops it, so they must come in pairs. While remarks are wanted, what was taken is noted
 * and Leave reports the rest.
 */
#include "base/serializer/XmlStream.h"

#include "base/xml/Escape.h"

namespace Kesk::Serializer {

void XmlStreamWriter::Begin(Key key) {
    text.append(4 * (1 + open.size()), ' ');
    text += "<" + StringUtil::ToUtf8(key.text);
}

void XmlStreamWriter::SetValue(Key key, std::string_view value) {
    Begin(key);
    text += " value=\"" + Xml::Escape(value) + "\"/>\n";
}

void XmlStreamWriter::Enter(Key key, Key type) {
    Begin(key);
    text += " type=\"" + StringUtil::ToUtf8(type.text) + "\">\n";
    open.push_back(key);
    opened = text.size();
}

void XmlStreamWriter::Leave() {
    Key key = open.back();
    open.pop_back();
    // An empty record still ends in the bracket and line break that Enter wrote, and these two
    // characters become a self-closing end. The text is then one character longer than `opened`,
    // so the parent does not pass for empty in its turn.
    if (text.size() == opened) text.replace(text.size() - 2, 2, "/>\n");
    else text += std::string(4 * (1 + open.size()), ' ') + "</" + StringUtil::ToUtf8(key.text) + ">\n";
}

XmlStreamReader::XmlStreamReader(std::string_view document, Locator source)
    : Stream(true, Layout::Keyed), tree(document, source.ToWString()), source(std::move(source)) {
    const Xml::Element& roots = tree.GetRoot();
    bool single = ++roots.begin() == roots.end();
    Push(single ? *roots.begin() : roots);
}

// Looks from `next` to the end, then from the start up to where it began, so fields in the
// document's order are found at once and others are still found. With children a, b, c and `next`
// at c, a search for b passes c and a. Only at the bottom of the path may the record itself match,
// so that a root can be the record asked for.
const Xml::Element* XmlStreamReader::Find(Key key) {
    auto& [record, next, isEntry] = path.back();
    auto first = next;
    for (; next != record->end(); ++next)
        if (next->Is(key.text)) return &*next;
    for (next = record->begin(); next != first; ++next)
        if (next->Is(key.text)) return &*next;
    return path.size() == 1 && record->Is(key.text) ? record : nullptr;
}

// The element of this name that follows the last one taken, if there is one.
const Xml::Element* XmlStreamReader::Take(Key key) {
    const Xml::Element* found = Find(key);
    Place& place = path.back();
    if (found && found != place.record) ++place.next;
    latest = found ? found : place.record;
    if (remarks) taken.insert(found);
    return found;
}

const char* XmlStreamReader::FindAttribute(Key key) const {
    // The writer puts the type name into this attribute, so a field called type has to be an
    // element.
    return std::wstring_view(key.text) == L"type" ? nullptr : path.back().record->Find(key.text);
}

std::string_view XmlStreamReader::GetValue(Key key) {
    const Xml::Element* element = Take(key);
    const char* value = element ? element->Find(L"value") : FindAttribute(key);
    if (!value) Refuse(key, L"is missing");
    if (remarks) NoteValue(key, value);
    return value;
}

void XmlStreamReader::NoteValue(Key key, const char* value) {
    taken.insert(value);
    if (!path.back().isEntry || std::wstring_view(key.text) != L"key") return;
    std::wstring text = StringUtil::FromUtf8(value);
    // A key after # stands for its hash, so it and the same hash written as a number count as one
    // key.
    std::wstring meant = text.starts_with(L'#') ? std::to_wstring(StringUtil::Hash(text.substr(1))) : text;
    if (!mapKeys.emplace(path[path.size() - 2].record, meant).second)
        remarks->push_back(
            Format(L"%s(%d): a second record has the key %s", source.ToWString(), latest->GetLine(), text));
}

void XmlStreamReader::Leave() {
    const Xml::Element& record = *path.back().record;
    path.pop_back();
    if (!remarks) return;
    auto remark = [&](const Xml::Element& at, const std::wstring& name) {
        remarks->push_back(
            Format(L"%s(%d): %s has no key %s", source.ToWString(), at.GetLine(), record.GetName(), name));
    };
    // `taken` compares addresses: Find returns the same one here that GetValue noted.
    for (const auto& [name, value] : record.GetAttributes())
        if (name != L"type" && !taken.contains(record.Find(name.c_str()))) remark(record, name);
    for (const Xml::Element& child : record)
        if (!taken.contains(&child)) remark(child, child.GetName());
}

void XmlStreamReader::Enter(Key key, Key type) {
    const Xml::Element* record = Take(key);
    if (!record) Refuse(key, L"is missing");
    Push(*record);
    path.back().isEntry = type.hash == Key(L"pair").hash;
}

void XmlStreamReader::Refuse(Key key, const wchar_t* problem) {
    std::wstring name;
    for (const Place& place : path) name += place.record->GetName() + L"/";
    throw Fail<Exception>(L"%s(%d): %s%s %s", source.ToWString(), latest->GetLine(), name, key.text, problem);
}

uint32_t XmlStreamReader::CountItems() {
    uint32_t count = 0;
    for (const Xml::Element& element : *path.back().record) count += element.Is(L"item");
    return count;
}

}
