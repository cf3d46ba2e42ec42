/*
 * Turns raw bytes of the chat connection into text lines and takes single lines apart. ReadLines
 * undoes the inversion, cuts at line feeds and passes each complete line to a reader. A Line keeps
 * its text whole and splits it at blanks once; its getters then go by word number or search the
 * text.
 */
#include "community/Line.h"

#include "base/StringUtil.h"

#include <ranges>

namespace Kesk::IRCC {

std::string Invert(std::string_view bytes) {
    std::string inverted(bytes);
    for (char& byte : inverted)
        if (byte) byte = char(~byte);
    return inverted;
}

int ReadLines(std::span<const std::byte> data, const std::function<bool(const std::string&)>& read) {
    std::string bytes = Invert(StringUtil::AsText(data));
    size_t begin = 0;
    for (size_t end; (end = bytes.find('\n', begin)) != bytes.npos;) {
        // A zero byte ahead of the line feed ends the line early, and what lies between the two is
        // dropped.
        std::string line = bytes.substr(begin, std::min(end, bytes.find('\0', begin)) - begin);
        if (line.ends_with('\r')) line.pop_back();
        // Moved on before the reader is asked, so a line at which it stops still counts as taken;
        // an unfinished tail does not.
        begin = end + 1;
        if (!read(line)) break;
    }
    return int(begin);
}

Line::Line(std::string line) : text(std::move(line)) {
    for (auto word : std::views::split(text, ' ')) words.emplace_back(word.begin(), word.end());
}

const std::string& Line::operator[](size_t word) const {
    static const std::string missing;
    return word < words.size() ? words[word] : missing;
}

const std::string& Line::GetCommand() const {
    const std::string& first = (*this)[0];
    return first == "PING" || first == "ERROR" ? first : (*this)[1];
}

std::optional<std::string> Line::GetNick() const {
    const std::string& prefix = (*this)[0];
    size_t colon = prefix.find(':');
    if (colon == prefix.npos) return {};
    std::string sender = prefix.substr(colon + 1);
    return sender.substr(0, sender.find('!'));
}

std::optional<std::string> Line::GetTrailing() const {
    size_t colon = text.find(':', 1);
    if (colon == text.npos) return {};
    return text.substr(colon + 1);
}

std::string Line::GetChannel(size_t word) const {
    const std::string& target = (*this)[word];
    return target.substr(std::min(target.find('#'), target.size()));
}

std::string Line::GetParameter(size_t word) const {
    return (*this)[word].starts_with(':') ? From(word).substr(1) : (*this)[word];
}

std::string Line::From(size_t word) const {
    if (word >= words.size()) return {};
    // One blank follows each earlier word, so word 2 of "A BC D" begins at 2 + 1 + 2 = 5.
    size_t begin = word;
    for (size_t i = 0; i < word; ++i) begin += words[i].size();
    return text.substr(begin);
}

}
