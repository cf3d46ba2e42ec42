#pragma once

#include "base/serializer/Stream.h"
#include "base/xml/Parser.h"

namespace Kesk::Serializer {

// Records as XML: a value is <key value="..."/>, a record an element with its type name as attribute "type".
class XmlStreamWriter : public Stream {
public:
    XmlStreamWriter() : Stream(false, Layout::Keyed) {}

    // The whole document.
    std::string Text() const { return "<kesk>\n" + text + "</kesk>\n"; }

private:
    void SetValue(Key key, std::string_view value) override;
    void Enter(Key key, Key type) override;
    void Leave() override;
    void Begin(Key key);

    std::string text;
    std::vector<Key> open; // the records whose end is still to come
    size_t opened = 0;     // the length of the text when the last of them began
};

// Reads the records below a document's root element, or several that are roots themselves. Locators are relative to the
// source. A value may also be an attribute of its record: <item Id="Sword" Price="5"/>.
class XmlStreamReader : public Stream {
public:
    explicit XmlStreamReader(std::string_view document, Locator source = {});

    // For checks: is told what reading passes over in silence, a key that no record has or a map has twice.
    std::vector<std::wstring>* remarks = nullptr;

private:
    struct Place {
        const Xml::Element* record;
        Xml::Element::Iterator next; // where the next key is looked for first
        bool isEntry = false;        // of a map
    };

    const Xml::Element* Find(Key key);
    const Xml::Element* Take(Key key);
    const char* FindAttribute(Key key) const;
    void NoteValue(Key key, const char* value);
    void Push(const Xml::Element& record) { path.push_back({&record, record.begin()}); }

    const Locator& Source() const override { return source; }
    std::string_view GetValue(Key key) override;
    bool Has(Key key) override { return Find(key) || FindAttribute(key); }
    void Enter(Key key, Key type) override;
    void Leave() override;
    uint32_t CountItems() override;
    [[noreturn]] void Refuse(Key key, const wchar_t* problem) override;

    Xml::Parser tree;
    Locator source;
    std::vector<Place> path;
    const Xml::Element* latest = nullptr; // what was asked for last, or the record that lacked it
    std::set<const void*> taken;          // elements and values, while there are remarks
    std::set<std::pair<const Xml::Element*, std::wstring>> mapKeys;
};

}
