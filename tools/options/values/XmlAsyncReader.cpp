/*
 * Walks a parsed document depth first and calls the listener before an element's children and
 * again after them. LeadsOn decides where to descend, IsReported what to hand over, and the
 * listener's answer whether to go deeper. Once stopped is set, further calls of ParseLeaf return
 * at once, which winds up the recursion and the loops in ReadXmlAsync.
 */
#include "tools/options/values/XmlAsyncReader.h"

#include "base/xml/Parser.h"

namespace Kesk::Serializer {

using StringUtil::ToLower;

namespace {

struct Walk : XmlAsyncReader {
    const Listener& listener;
    const std::vector<std::wstring>& filter;
    const int flags;
    bool stopped = false;

    bool LeadsOn(const std::wstring& path) const {
        if (filter.empty()) return !ToLower(path).starts_with(L"root");
        // For the filter "a.b.c" the walk passes through "a" and "a.b" and reaches "a.b.c", but
        // not "a.b.c.d".
        return std::ranges::any_of(filter, [&](auto& wanted) { return ToLower(wanted).starts_with(ToLower(path)); });
    }

    bool IsReported(const std::wstring& path) const {
        return filter.empty() ||
               std::ranges::any_of(filter, [&](auto& wanted) { return StringUtil::EqualNoCase(wanted, path); });
    }

    Entry ReadEntry(const Xml::Element& child, const std::wstring& path) const {
        bool hasType = child.Find(L"type");
        // Leaves room for "value" and, if present, "type"; anything more is logged and the value
        // is still used.
        if (child.begin() != child.end() || child.GetAttributes().size() > 1u + hasType)
            Log(Level::Data, L"XML Syntax Error: Parameter(%s) can not have Elements or Parameters.", path);
        return {child.Get(L"value"), hasType && !(flags & TypeIsEntry) ? child.Get(L"type") : L"wstring"};
    }

    void ParseLeaf(const Xml::Element& element, const std::wstring& path, int depth) {
        if (stopped || !LeadsOn(path)) return;
        Element record{path, depth};
        for (const auto& [name, value] : element.GetAttributes())
            if (name == L"version" && !(flags & VersionIsEntry)) record.version = StringUtil::ToVector2(value);
            else if (name == L"type" && !(flags & TypeIsEntry)) record.type = value;
            else record.entries[name] = {value};
        // Runs after the attributes, so a child replaces an attribute of the same name.
        for (const Xml::Element& child : element)
            if (child.Find(L"value")) record.entries[child.GetName()] = ReadEntry(child, path);

        // An element that isn't reported counts as GoOn, or the walk would never reach the wanted
        // ones below it. After Skip or Stop no end record follows.
        Answer answer = IsReported(path) ? listener(record) : GoOn;
        stopped = answer == Stop;
        if (answer != GoOn) return;
        for (const Xml::Element& child : element)
            if (!child.Find(L"value")) ParseLeaf(child, path + L'.' + child.GetName(), depth + 1);
        if (!stopped && IsReported(path)) stopped = listener({L'/' + path, depth}) == Stop;
    }
};

}

void ReadXmlAsync(std::string_view document, const XmlAsyncReader::Listener& listener,
    const std::vector<std::wstring>& filter, int flags) {
    if (document.empty()) throw Fail<Kesk::Exception>(L"the file has no data");
    Xml::Parser tree(document);
    Walk walk{{}, listener, filter, flags};
    for (const Xml::Element& root : tree.GetRoot()) {
        Log(Level::Trace, L"RootTag : <%s>", root.GetName());
        // Paths with "root" in front serve filters that spell it out; the second pass starts from
        // the children's own names. Without a filter LeadsOn turns the first pass down, so the
        // children aren't reported twice.
        walk.ParseLeaf(root, L"root", 0);
        for (const Xml::Element& child : root) walk.ParseLeaf(child, child.GetName(), 0);
    }
}

}
