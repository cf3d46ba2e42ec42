#pragma once

#include "graphics/Resource/Cache.h"
#include "graphics/text/TextPool.h"
#include "platform/canvas/Font.h"

#include <set>

namespace Kesk::Graphics {

class Text2;

// Fonts by name, and the writers that font files define.
class TextManager {
public:
    explicit TextManager(IGraphics& graphics);
    ~TextManager();

    com_ptr<ITextWriter> GetTextWriter(const std::wstring& name, float scale = 1);
    com_ptr<ITextWriter2> GetTextWriter2(const std::wstring& name, float scale = 1);

    void AddFont(const std::wstring& name, const std::wstring& file);

    // The font that the record names, or what takes its place.
    Platform::Font MakeFont(const FontInfo& info);

    // Once per frame.
    void Update();

    TextPool pool;
    std::set<Text2*> texts; // all that exist

private:
    // Drops those that nobody shows. They and their writers hold each other.
    void PurgeSharedTexts();

    template <class Writer, class Info, class Cache>
    void LoadWriters(Cache& cache, const std::wstring& key, Serializer::Key list);

    std::map<std::wstring, std::wstring> remap;    // font names that mean others
    std::map<std::wstring, std::wstring> families; // what draws each font name
    std::set<std::wstring> registered;
    std::wstring defaultFont;
    Resource::Cache<ITextWriter> writers;
    Resource::Cache<ITextWriter2> writers2;
    std::map<std::pair<std::wstring, float>, com_ptr<ITextWriter>> scaledWriters;
    std::map<std::pair<std::wstring, float>, com_ptr<ITextWriter2>> scaledWriters2;
};

}
