/*
 * Hands out text writers by name and scale, and decides which font family draws a font name.
 * Writers come from caches that load a whole font file at a time, and scaled ones are derived from
 * the unscaled writer and kept beside them. Font names pass through the remap and then through
 * families, which AddFont and MakeFont both fill. Update drives the pool's clock and, now and
 * then, the purge of shared texts and layouts.
 */
#include "graphics/text/TextManager.h"

#include "base/Find.h"
#include "graphics/text/TextWriter.h"
#include "graphics/text/TextWriter2.h"
#include "runtime/config/Config.h"

namespace Kesk::Graphics {

namespace {

constexpr int FramesBetweenPurges = 60;

struct FontRemap {
    static constexpr auto TypeName = L"FontRemap";
    std::map<std::wstring, std::wstring> Names;

    void Fields(auto& f) { f(L"Names", Names); }
};

// The fonts of ITextWriter2 have black outlines unless they say otherwise.
struct FontInfo2 : FontInfo {
    FontInfo2() { OutlineColor = {0, 0, 0, 1}; }
};

}

TextManager::TextManager(IGraphics& graphics)
    : pool(graphics), defaultFont(Setting(L"graphics", L"defaultFont", L"Arial")),
      writers(L"TextWriters", writers.Permanent,
          [this](auto& key) { LoadWriters<TextWriter, FontInfo>(writers, key, L"Font"); }),
      writers2(L"TextWriters2", writers2.Permanent,
          [this](auto& key) { LoadWriters<TextWriter2, FontInfo2>(writers2, key, L"FontInfo"); }) {
    Resource::Library& files = Resource::ResourceInstance();
    // Each file found replaces the map from before, so FontRemap.sbf wins when both exist.
    for (const wchar_t* name : {L"FontRemap.xml", L"FontRemap.sbf"})
        if (files.Exists(name)) remap = files.OpenReader(name)->Read<FontRemap>(L"FontRemap").Names;
}

TextManager::~TextManager() {
    Log(Level::Trace, L"TextManager destructor");
    PurgeSharedTexts();
}

// Adds all writers of the file that the key names.
template <class Writer, class Info, class Cache>
void TextManager::LoadWriters(Cache& cache, const std::wstring& key, Serializer::Key list) {
    Locator name(key);
    // Writers are stored under file and name, so a key without a name could match none of them.
    if (name.GetInnerPath().empty()) throw Fail(L"item name missing");
    std::wstring file = name.GetFilePath();
    std::vector<Info> infos;
    Resource::ResourceInstance().OpenReader(file)->Optional(list, infos);
    // A file with the fonts A and B fills two entries, file|A and file|B, whichever of them was
    // asked for.
    for (const Info& info : infos) cache.Add(file + L"|" + info.Name, MakeCounted<Writer>(*this, info));
}

com_ptr<ITextWriter> TextManager::GetTextWriter(const std::wstring& name, float scale) {
    com_ptr<ITextWriter> writer = writers.Get(name);
    if (scale == 1) return writer;
    // The first use of a name and scale makes an empty entry, which is filled below. Scales are
    // compared exactly, so 1.5 and 1.501 get separate writers.
    com_ptr<ITextWriter>& scaled = scaledWriters[{name, scale}];
    if (!scaled) scaled = MakeCounted<TextWriter>(*this, writer->GetFontInfo().Scaled(scale));
    return scaled;
}

com_ptr<ITextWriter2> TextManager::GetTextWriter2(const std::wstring& name, float scale) {
    com_ptr<ITextWriter2> writer = writers2.Find(name);
    // An unknown name ends here with null, before it can leave an entry among the scaled writers.
    if (scale == 1 || !writer) return writer;
    com_ptr<ITextWriter2>& scaled = scaledWriters2[{name, scale}];
    if (!scaled) scaled = MakeCounted<TextWriter2>(*this, writer->GetFontInfo().Scaled(scale));
    return scaled;
}

void TextManager::AddFont(const std::wstring& name, const std::wstring& file) {
    if (registered.contains(name)) return;
    Log(Level::Info, L"registering font=%s", name);
    std::wstring path = Resource::ResourceInstance().FindPath(file);
    std::vector<std::wstring> found = Platform::AddFontFile(path);
    // The name isn't marked as registered, so a later call tries again.
    if (found.empty()) return Log(Level::Warning, L"failed to register font=%s", name);
    // Replaces any substitute that MakeFont noted for this name earlier, so fonts made from now on
    // use the new family.
    families[name] = found.back();
    registered.insert(name);
}

Platform::Font TextManager::MakeFont(const FontInfo& info) {
    // One step only: if A leads to B and B to C, A is drawn as B.
    const std::wstring* other = Find(remap, info.FontName);
    const std::wstring& name = other ? *other : info.FontName;
    auto [family, isNew] = families.try_emplace(name, name);
    // Just the first use of a name looks for the family and logs a failure. The answer stays in
    // families for later calls.
    if (isNew && !Platform::FontExists(name)) {
        const bool hasDefault = Platform::FontExists(defaultFont);
        family->second = hasDefault ? defaultFont : L"Arial";
        const std::wstring failure = L"font family not found, name=" + name;
        if (hasDefault)
            Log(Level::Fallback,
                L"%s, using defaultfont=%s, subsequent uses of the same font type result in the use of the default "
                L"font",
                failure, defaultFont);
        else Log(Level::Fallback, L"%s, using Arial as failback", failure);
    }
    // Each flag is 0 or 1, so the product is either nothing or the style's bit.
    uint32_t style = info.Bold * Platform::Bold | info.Italic * Platform::Italic |
                     info.Underline * Platform::Underline | info.StrikeOut * Platform::StrikeOut;
    return {family->second, info.Size, style};
}

void TextManager::Update() {
    pool.Tick();
    // Goes on only when the clock is a multiple of 60, so most frames cost just the tick.
    if (pool.GetClock() % FramesBetweenPurges) return;
    PurgeSharedTexts();
    for (Text2* text : texts) text->PurgeLayouts();
}

void TextManager::PurgeSharedTexts() {
    // Many texts can share a writer, and the set names each one once. Collecting them first also
    // matters because a purge may destroy texts, which would change the set while it is being
    // walked.
    std::set<TextWriter2*> users;
    for (Text2* text : texts) users.insert(&text->GetWriter());
    for (TextWriter2* writer : users) writer->PurgeSharedTexts();
}

}
