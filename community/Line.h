#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Kesk::IRCC {

// On the wire every byte but zero is inverted, both ways.
std::string Invert(std::string_view bytes);

// Hands over the complete lines at the front of what came, in plain bytes and without their ends, while the reader
// returns true. Gives the number of bytes that they took.
int ReadLines(std::span<const std::byte> data, const std::function<bool(const std::string&)>& read);

// A line as it came. Words are counted from 0 and end at every blank; one that is missing is empty.
class Line {
public:
    explicit Line(std::string text);

    const std::string& operator[](size_t word) const;
    size_t size() const { return words.size(); }

    // The first word if that is "PING" or "ERROR", else the second.
    const std::string& GetCommand() const;

    // The sender's nick, if the line names one.
    std::optional<std::string> GetNick() const;

    // What follows the first colon behind the prefix's own.
    std::optional<std::string> GetTrailing() const;

    // A word from its '#' on; empty without one.
    std::string GetChannel(size_t word) const;

    // A word as a parameter: one that begins with a colon runs to the end of the line.
    std::string GetParameter(size_t word) const;

    // The line from a word on.
    std::string From(size_t word) const;

    const std::string text;

private:
    std::vector<std::string> words;
};

}
