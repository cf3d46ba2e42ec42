/*
 * Keeps the game's layers by name, with a second list of raw pointers that gives the visible ones
 * from bottom to top. Script commands and direct calls reach the same methods. A pointer must
 * leave the visible list before its layer is destroyed, so replacing and deleting both go through
 * HideLayer first.
 */
#include "Framework/LayerSystem.h"

#include "Framework/LayerFactory.h"
#include "Framework/VorxenScript.h"
#include "base/Find.h"
#include "base/Log.h"
#include "runtime/input/InputBuffer.h"

#include <algorithm>
#include <ranges>

namespace Kesk::Vorxen::Framework {

LayerSystem::LayerSystem(const std::wstring& name, System& system) : system(system) {
    using Arguments = std::span<const std::wstring>;
    // The commands capture this, so the destructor has to unregister them. The number beside each
    // is how many arguments it needs at least.
    VorxenScript::Instance().Register(name, this,
        {{L"create", {2, [this](Arguments arguments) { Create(arguments[0], arguments[1]); }}},
            {L"show", {1, [this](Arguments arguments) { Show(arguments[0]); }}},
            {L"hide", {1, [this](Arguments arguments) { Hide(arguments[0]); }}},
            {L"remove", {1, [this](Arguments arguments) { Remove(arguments[0]); }}},
            {L"delete", {1, [this](Arguments arguments) { Delete(arguments[0]); }}}});
}

LayerSystem::~LayerSystem() { VorxenScript::Instance().Unregister(this); }

void LayerSystem::Update(float seconds) {
    // Collected first and run after Visit has returned, so no command runs in the middle of the
    // walk through the input buffer.
    std::vector<std::wstring> lines;
    if (system.inputBuffer)
        system.inputBuffer->Visit([&](const Input::InputAction& action) {
            if (action.name == L"xscript") lines.push_back(action.parameter);
        });
    for (const std::wstring& line : lines) VorxenScript::Instance().ExecuteLine(line);

    // Scripts and updates may show, hide or delete layers, hence the walk over a copy. A layer
    // that has left the list meanwhile is skipped; the test compares pointers only, so it may be
    // gone already. With lobby below stage, stage updates first, and true from it leaves lobby
    // without an update.
    for (ILayer* layer : std::vector(visible) | std::views::reverse)
        if (std::ranges::count(visible, layer) && layer->Update(system, seconds)) break;
}

void LayerSystem::Render() {
    for (ILayer* layer : std::vector(visible)) layer->Render(system);
}

void LayerSystem::Create(const std::wstring& type, const std::wstring& name) {
    if (layers.contains(name)) return Log(Level::Data, L"layer already exists with name %s", name);
    Add(LayerFactory::Instance().Create(type, name));
}

void LayerSystem::Add(std::unique_ptr<ILayer> layer) {
    // A new name gives an empty place. For a taken one the old layer is hidden before the
    // assignment destroys it.
    auto& place = layers[layer->GetName()];
    if (place) HideLayer(*place);
    place = std::move(layer);
    place->Initialize(system);
}

void LayerSystem::Delete(const std::wstring& name) {
    if (!GetLayer(name)) return;
    // Takes the pointer off the list and calls OnHide while the layer still exists.
    Remove(name);
    layers.erase(name);
}

ILayer* LayerSystem::GetLayer(const std::wstring& name) const {
    auto* layer = Find(layers, name);
    if (!layer) Log(Level::Data, L"layer not found, %s", name);
    return layer ? layer->get() : nullptr;
}

void LayerSystem::Show(const std::wstring& name) {
    ILayer* layer = GetLayer(name);
    if (!layer || layer->Show()) return;
    // Showing a visible layer again moves it to the top instead of listing it twice: lobby, stage
    // becomes stage, lobby.
    std::erase(visible, layer);
    visible.push_back(layer);
    layer->OnShow();
}

void LayerSystem::Hide(const std::wstring& name) {
    ILayer* layer = GetLayer(name);
    if (layer && !layer->Hide()) HideLayer(*layer);
}

void LayerSystem::Remove(const std::wstring& name) {
    if (ILayer* layer = GetLayer(name)) HideLayer(*layer);
}

// OnHide is called even if the layer wasn't visible.
void LayerSystem::HideLayer(ILayer& layer) {
    std::erase(visible, &layer);
    layer.OnHide();
}

}
