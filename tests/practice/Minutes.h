#pragma once

#include "base/serializer/Stream.h"

namespace Kesk::Vorxen::Practice {

// What is asked of a server, and below it each message that somebody hears then.
class Minutes {
public:
    std::string text;

    void Ask(const std::wstring& name, const auto& request) {
        text += StringUtil::ToUtf8(name) + " asks " + Describe(request) + "\n";
        latest.clear();
    }

    // Whoever hears the same stands in one line.
    void Hear(const std::wstring& name, const auto& message) { Note(StringUtil::ToUtf8(name), Describe(message)); }

    void Note(const std::string& name, const std::string& message);

    // The message's name, and those of its fields that say something.
    template <class Message> static std::string Describe(const Message& message) {
        Line line;
        line.Write(L"", message);
        return line.text.substr(0, line.text.size() - 1);
    }

private:
    struct Line : Stream {
        Line() : Stream(false, Layout::Keyed) {}
        void SetValue(Serializer::Key key, std::string_view value) override;
        void Enter(Serializer::Key key, Serializer::Key type) override;
        void Leave() override { text += ')'; }
        std::string Separate(Serializer::Key key) const;

        std::string text;
    };

    std::string latest;
    std::set<std::string> hearers; // of the latest
};

}
