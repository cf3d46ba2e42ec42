#pragma once

#include "base/fileio/DamagedFile.h"

#include <map>
#include <memory_resource>
#include <string>
#include <string_view>
#include <vector>

namespace Kesk::Xml {

class XmlException : public FileIO::DamagedFileException {
public:
    XmlException(int code, int line, int column, const std::wstring& file = {});

    std::wstring GetErrorString() const;

    const int code, line, column;
};

// Reads a document (UTF-8 or UTF-16) and reports what it meets. Several root elements may follow each other.
class SaxParser {
public:
    // Errors name the file.
    void Parse(std::string_view document, const std::wstring& file = {});

protected:
    ~SaxParser() = default;

    // Names and values are UTF-8; attributes are names and values in turn, ended by a null.
    virtual void OnStartElement(const char* name, const char* const* attributes, int line) = 0;
    virtual void OnEndElement() = 0;
    virtual void OnCharacterData(std::string_view text) = 0;
};

// An element in its parser's tree, which must outlive it. Its children are what it iterates over.
class Element {
public:
    Element(Element&&) = default;

    std::wstring GetName() const;

    // Without the text of child elements.
    std::wstring GetText() const;

    // The value of an attribute, empty when there is none.
    std::wstring Get(const wchar_t* attribute) const;
    float GetNumber(const wchar_t* attribute, float otherwise = 0) const;
    std::map<std::wstring, std::wstring> GetAttributes() const;

    bool Is(const wchar_t* name) const { return Match(strings, name); }

    // The value of an attribute in UTF-8, or null.
    const char* Find(const wchar_t* attribute) const;

    // Where its tag begins.
    int GetLine() const { return line; }

    struct Iterator {
        const Element* element;

        const Element& operator*() const { return *element; }
        const Element* operator->() const { return element; }
        bool operator==(const Iterator&) const = default;
        Iterator& operator++() {
            element += element->size;
            return *this;
        }
    };
    Iterator begin() const { return {this + 1}; }
    Iterator end() const { return {this + size}; }

private:
    friend class Parser;

    Element(const char* strings, int line) : strings(strings), line(line) {}

    // Behind the text and its closing zero when they are equal, else null.
    static const char* Match(const char* text, const wchar_t* wanted) {
        while (*text && wchar_t(*text) == *wanted) ++text, ++wanted;
        return *text || *wanted ? nullptr : text + 1;
    }

    const char* strings; // the name, then names and values of attributes, each closed by a zero, then a zero
    const char* text = "";
    uint32_t size = 1; // with all elements below it, which follow it in document order
    int line;
};

// A document as a tree of elements.
class Parser : private SaxParser {
public:
    explicit Parser(std::string_view document, const std::wstring& file = {});

    // Holds the document's own root elements.
    const Element& GetRoot() const { return elements.front(); }

    // All elements of this name in document order.
    std::vector<const Element*> FindElements(const wchar_t* name) const;

private:
    void OnStartElement(const char* name, const char* const* attributes, int line) override;
    void OnEndElement() override;
    void OnCharacterData(std::string_view text) override { texts[open.size() - 1] += text; }

    std::pmr::monotonic_buffer_resource memory;
    std::vector<Element> elements;
    std::vector<uint32_t> open;     // the elements whose end is still to come
    std::vector<std::string> texts; // of the open elements, and spare ones
};

}
