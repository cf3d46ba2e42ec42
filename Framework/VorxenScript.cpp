/*
 * Finds the object that a text statement names and runs one of its commands. Objects enter with
 * Register, under a name and an owner pointer, and leave by that owner. Lines are split at
 * semicolons, and every failure in a statement is logged and skips just that statement.
 */
#include "Framework/VorxenScript.h"

#include "base/Find.h"
#include "base/Log.h"

#include <loki/Singleton.h>

#include <utility>

namespace Kesk::Vorxen::Framework {

VorxenScript& VorxenScript::Instance() { return Loki::SingletonHolder<VorxenScript>::Instance(); }

void VorxenScript::Register(const std::wstring& name, const void* owner, Commands commands) {
    Log(Level::Trace, L"registering object %s", name);
    if (objects.contains(name)) Log(Level::Data, L"XScript: object with the name %s already exists", name);
    // The earlier object is replaced. When its owner unregisters later, the new entry stays,
    // because it carries another owner.
    objects[name] = {owner, std::move(commands)};
}

void VorxenScript::Unregister(const void* owner) {
    std::erase_if(objects, [&](const auto& entry) {
        if (entry.second.owner != owner) return false;
        Log(Level::Trace, L"XScript: unregistering object %s", entry.first);
        return true;
    });
}

void VorxenScript::List() const {
    for (const auto& [name, object] : objects) Log(Level::Trace, L"XScript: %s", name);
}

void VorxenScript::Help(const std::wstring& name) const {
    const Object* object = Find(objects, name);
    if (!object) return Log(Level::Data, L"XScript: cannot find object %s", name);
    std::wstring text = L"| ";
    for (const auto& [command, ignored] : object->commands) text += command + L" ";
    Log(Level::Trace, L"XScript: supported commands %s", text);
}

void VorxenScript::ExecuteLine(const std::wstring& line) {
    for (const std::wstring& statement : StringUtil::Split(line, L';'))
        if (!statement.empty()) Execute(statement);
}

void VorxenScript::Update() {
    // The queue is emptied before the first line runs, so a line that a command queues waits for
    // the next Update.
    for (const std::wstring& line : std::exchange(queue, {})) ExecuteLine(line);
}

void VorxenScript::Execute(const std::wstring& statement) {
    // Leading dots are skipped. In "layersystem1.show stage" the name ends at 12, and the words
    // after the dot are show and stage. Without a dot the whole rest is the name, no words remain
    // and no method is found.
    size_t begin = std::min(statement.find_first_not_of(L'.'), statement.size()), end = statement.find(L'.', begin);
    std::wstring name = statement.substr(begin, end - begin);
    const Object* object = Find(objects, name);
    if (!object) return Log(Level::Data, L"XScript: cannot find object %s", name);

    std::vector<std::wstring> words;
    if (end != statement.npos) words = StringUtil::Split(std::wstring_view(statement).substr(end + 1), L' ');
    std::erase(words, L"");
    const Command* command = words.empty() ? nullptr : Find(object->commands, words[0]);
    if (!command) return Log(Level::Data, L"XScript: method not found");
    // The words include the command itself, so show with one argument needs two. Further words are
    // accepted and handed on.
    if (words.size() <= command->argumentCount) return Log(Level::Data, L"XScript: invalid parameter count");
    auto run = command->run; // it may unregister the object
    run(std::span(words).subspan(1));
}

}
