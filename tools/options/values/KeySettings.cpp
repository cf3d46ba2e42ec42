/*
 * Gathers the lines of a key layout into one entry per command and writes them out again as one
 * line per key. The constructor reads the configuration first, since it names the layout files to
 * read next. ApplyDefaults changes the lists in memory only; they reach the disk through
 * WriteKeyInputs.
 */
#include "tools/options/values/KeySettings.h"

#include "base/serializer/Stream.h"
#include "runtime/input/KeyLayout.h"
#include "runtime/resource/Resource.h"
#include "tools/options/values/Messages.h"
#include "tools/options/values/XmlHandler.h"

namespace Kesk::Options {

KeySettings::KeySettings(const std::wstring& keyOptionsFile) {
    auto reader = Resource::ResourceInstance().OpenReader(keyOptionsFile);
    (*reader)(L"KeyOptionsConfig", config);
    (*reader)(L"KeyOptions", infos);
    client = ReadKeyInputs(config.ClientFilename);
    square = ReadKeyInputs(config.SquareFilename);
}

void KeySettings::ApplyDefaults() {
    for (const KeyInput& standard : ReadKeyInputs(config.DefaultFilename))
        for (auto* list : {&client, &square})
            for (KeyInput& input : *list)
                if (input.CommandLine == standard.CommandLine) input.Code = standard.Code;
}

std::vector<KeyInput> ReadKeyInputs(const std::wstring& file) {
    std::vector<KeyInput> inputs;
    for (const Input::KeyBinding& line : Input::ReadKeyLayout(file)) {
        // Two lines for one command with the codes A and B become one entry with Code {A, B}. Ext,
        // Phase and Group come from the first of them, and entries keep the order in which their
        // commands first appear.
        auto input = std::ranges::find(inputs, line.CommandLine, &KeyInput::CommandLine);
        if (input == inputs.end()) input = inputs.insert(input, {line.CommandLine, line.Ext, line.Phase, line.Group});
        input->Code.push_back(line.Code);
    }
    return inputs;
}

void WriteKeyInputs(const std::wstring& file, const std::vector<KeyInput>& inputs) {
    if (!ConfirmWritable(file)) return;
    std::wstring text = L"<?xml version=\"1.0\" encoding=\"utf-16\"?>\r\n<kesk>\r\n<KeyInputs>\r\n";
    for (KeyInput input : inputs) {
        if (input.Code.empty()) input.Code = {L""}; // or the command would be gone
        for (const std::wstring& code : input.Code)
            text += Format(L"\t<KeyInput Code=\"%s\" Ext=\"%s\" Phase=\"%s\" Group=\"%s\" CommandLine=\"%s\"/>\r\n",
                Escape(code), Escape(input.Ext), Escape(input.Phase), Escape(input.Group), Escape(input.CommandLine));
    }
    SaveUtf16(file, text + L"</KeyInputs>\r\n</kesk>\r\n");
}

bool MatchesCommand(const std::wstring& command, const KeyInput& input) {
    const std::wstring& own = input.CommandLine;
    if (input.Phase != L"Released") return own == command;
    // "U released" and "U pressed" are both cut to "U " and so match. Where the word isn't found,
    // find gives npos and the whole text is compared.
    return own.substr(0, own.find(L"released")) == command.substr(0, command.find(L"pressed"));
}

}
