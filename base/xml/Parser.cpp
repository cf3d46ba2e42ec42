/*
 * Feeds a document to Expat and keeps what it reports as one flat array of elements in document
 * order. Each element stores how many entries it spans with all below it, so children start at the
 * next entry and a sibling lies `size` entries on. Strings are copied into `memory`, which lives
 * as long as the parser. `open` is a stack of indexes that ties an end tag to its element, and
 * `texts` runs parallel to it.
 */
#include "base/xml/Parser.h"

#include <algorithm>
#include <cstring>
#include <expat.h>
#include <memory>

namespace Kesk::Xml {

XmlException::XmlException(int code, int line, int column, const std::wstring& file)
    : DamagedFileException(L"Unable to parse the XML document" + (file.empty() ? L"" : Format(L" %s(%d)", file, line))),
      code(code), line(line), column(column) {}

std::wstring XmlException::GetErrorString() const { return StringUtil::FromUtf8(XML_ErrorString(XML_Error(code))); }

[[noreturn]] static void ThrowXmlException(XML_Parser parser, int line, const std::wstring& file) {
    XmlException error(XML_GetErrorCode(parser), line, int(XML_GetCurrentColumnNumber(parser)), file);
    Log(Level::Error, L"%s at line %d (col %d)%s", error.GetErrorString(), error.line, error.column,
        file.empty() ? file : L" of " + file);
    throw error;
}

void SaxParser::Parse(std::string_view document, const std::wstring& file) {
    constexpr size_t PieceSize = 65536; // faster than all at once
    struct Context {
        SaxParser& handler;
        XML_Parser parser;
        int linesBefore;

        int GetLine() const { return linesBefore + int(XML_GetCurrentLineNumber(parser)); }
    };
    const char* encoding = nullptr;
    int linesBefore = 0;
    while (true) {
        std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> owner(XML_ParserCreate(encoding), XML_ParserFree);
        XML_Parser parser = owner.get();
        Context context{*this, parser, linesBefore};
        XML_SetUserData(parser, &context);
        XML_SetElementHandler(
            parser,
            [](void* data, const char* name, const char** attributes) {
                auto& context = *static_cast<Context*>(data);
                context.handler.OnStartElement(name, attributes, context.GetLine());
            },
            [](void* data, const char*) { static_cast<Context*>(data)->handler.OnEndElement(); });
        XML_SetCharacterDataHandler(parser, [](void* data, const char* text, int length) {
            static_cast<Context*>(data)->handler.OnCharacterData({text, size_t(length)});
        });

        std::string_view rest = document;
        XML_Status status;
        // The body runs at least once, so even an empty document gets a final call, in which Expat
        // misses the root. 150000 bytes go in as 65536, 65536 and 18928, and only the last piece
        // is marked final.
        do {
            std::string_view piece = rest.substr(0, PieceSize);
            rest.remove_prefix(piece.size());
            status = XML_Parse(parser, piece.data(), int(piece.size()), rest.empty());
        } while (status && !rest.empty());
        if (status) return;

        // Expat takes a further root element for junk; it gets a parser of its own.
        if (XML_GetErrorCode(parser) != XML_ERROR_JUNK_AFTER_DOC_ELEMENT)
            ThrowXmlException(parser, context.GetLine(), file);
        linesBefore = context.GetLine() - 1;
        // The byte order mark is cut off with the first root, so later parsers have to be told the
        // encoding. The check must come before the cut.
        if (document.starts_with("\xFF\xFE")) encoding = "UTF-16LE";
        if (document.starts_with("\xFE\xFF")) encoding = "UTF-16BE";
        document.remove_prefix(XML_GetCurrentByteIndex(parser));
    }
}

std::wstring Element::GetName() const { return StringUtil::FromUtf8(strings); }

std::wstring Element::GetText() const { return StringUtil::FromUtf8(text); }

std::wstring Element::Get(const wchar_t* attribute) const {
    const char* value = Find(attribute);
    return value ? StringUtil::FromUtf8(value) : L"";
}

float Element::GetNumber(const wchar_t* attribute, float otherwise) const {
    return Find(attribute) ? StringUtil::ToFloat(Get(attribute)) : otherwise;
}

std::map<std::wstring, std::wstring> Element::GetAttributes() const {
    std::map<std::wstring, std::wstring> attributes;
    // Steps over the current string to the one behind its zero. Only an empty name ends the loop
    // below; an empty value does not.
    auto next = [at = strings]() mutable { return StringUtil::FromUtf8(at += std::strlen(at) + 1); };
    for (std::wstring name = next(); !name.empty(); name = next()) attributes[name] = next();
    return attributes;
}

const char* Element::Find(const wchar_t* attribute) const {
    for (const char* name = strings + std::strlen(strings) + 1; *name;) {
        if (const char* value = Match(name, attribute)) return value;
        for (int skipped = 0; skipped < 2; ++skipped) name += std::strlen(name) + 1;
    }
    return nullptr;
}

Parser::Parser(std::string_view document, const std::wstring& file) : open{0}, texts(1) {
    elements.reserve(std::ranges::count(document, '<') + 1); // as many as there can be
    // The literal holds two zeros: an empty name and an empty list of attributes. No end tag
    // closes this element, so its size is set after parsing.
    elements.push_back({"\0", 0});
    Parse(document, file);
    elements.front().size = uint32_t(elements.size());
}

void Parser::OnStartElement(const char* name, const char* const* attributes, int line) {
    // The 2 is for the zero after the name and the one that ends the list. An item with Id="Sword"
    // takes 6 + 3 + 6 = 15 bytes.
    size_t size = std::strlen(name) + 2;
    for (auto string = attributes; *string; ++string) size += std::strlen(*string) + 1;
    auto strings = static_cast<char*>(memory.allocate(size, 1));
    char* end = stpcpy(strings, name) + 1;
    for (auto string = attributes; *string; ++string) end = stpcpy(end, *string) + 1;
    *end = 0;

    open.push_back(uint32_t(elements.size()));
    elements.push_back({strings, line});
    if (texts.size() < open.size()) texts.emplace_back();
}

void Parser::OnEndElement() {
    Element& element = elements[open.back()];
    // Whatever was added since the start tag lies below this element: opened at index 3 and closed
    // when there are 7, it gets 4, itself and three more.
    element.size = uint32_t(elements.size()) - open.back();
    std::string& text = texts[open.size() - 1];
    if (!text.empty()) {
        auto copy = static_cast<char*>(memory.allocate(text.size() + 1, 1));
        std::memcpy(copy, text.c_str(), text.size() + 1);
        element.text = copy;
        // The string is kept for the next element at this depth, which must find it empty.
        text.clear();
    }
    open.pop_back();
}

std::vector<const Element*> Parser::FindElements(const wchar_t* name) const {
    std::vector<const Element*> found;
    for (const Element& element : elements)
        if (element.Is(name)) found.push_back(&element);
    return found;
}

}
