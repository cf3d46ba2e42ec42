/*
 * Checks the order and life of layers by the notes that a stub leaves: its name for an update, +
 * when shown, / when hidden and - when destroyed. The tests reach the layer system directly, by
 * script lines and through the input buffer, and compare what TakeNotes returns. TakeNotes also
 * empties the notes, so each comparison covers what has happened since the last.
 */
#include "Framework/LayerSystem.h"
#include "Framework/LayerFactory.h"
#include "Framework/VorxenScript.h"
#include "base/Exception.h"
#include "runtime/input/InputBuffer.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Framework {

class LayerSystemTest : public testing::Test {
protected:
    class Layer : public ILayer {
    public:
        Layer(std::wstring name, std::wstring& notes, bool consumes = false)
            : name(std::move(name)), notes(notes), consumes(consumes) {}
        ~Layer() override { notes += L"-" + name; }

        const std::wstring& GetName() const override { return name; }
        bool Update(System&, float) override {
            notes += name;
            return consumes;
        }
        void OnShow() override { notes += L"+" + name; }
        void OnHide() override { notes += L"/" + name; }

    private:
        std::wstring name;
        std::wstring& notes;
        bool consumes;
    };

    std::wstring TakeNotes() { return std::exchange(notes, L""); }

    // Must be declared before layers: members are destroyed in reverse order, and the layers still
    // write here when they go.
    std::wstring notes;
    Input::InputBuffer input;
    System system{.inputBuffer = &input};
    LayerSystem layers{L"layersystem1", system};
};

TEST_F(LayerSystemTest, UpdatesTheLatestLayerFirstUntilOneConsumesTheFrame) {
    layers.Add(std::make_unique<Layer>(L"a", notes));
    layers.Add(std::make_unique<Layer>(L"b", notes, true));
    layers.Add(std::make_unique<Layer>(L"c", notes));
    for (const wchar_t* name : {L"a", L"b", L"c"}) layers.Show(name);
    // Drops the notes from showing, so that the update is compared alone.
    TakeNotes();
    layers.Update(0.1f);
    // c was shown last and comes first; b consumes the frame, so a gets no update.
    EXPECT_EQ(TakeNotes(), L"cb");

    layers.Hide(L"b");
    layers.Show(L"a");
    TakeNotes();
    layers.Update(0.1f);
    EXPECT_EQ(TakeNotes(), L"ac") << "showing a layer again puts it on top";
    EXPECT_EQ(layers.GetTopLayer()->GetName(), L"a");

    layers.Delete(L"a");
    // The layer is hidden before it is destroyed.
    EXPECT_EQ(TakeNotes(), L"/a-a");
    EXPECT_EQ(layers.GetLayer(L"a"), nullptr);
}

TEST_F(LayerSystemTest, ScriptsReachLayers) {
    LayerFactory::Instance().Register(
        L"Noting", [this](const std::wstring& name) { return std::make_unique<Layer>(name, notes); });
    // The cases build on each other: the first creates and shows x, the second finds the name
    // taken and the last deletes it. The first also has stray semicolons, dots and spaces, which
    // must do no harm.
    struct {
        const wchar_t *line, *log, *notes;
    } cases[] = {
        {L";;layersystem1.create Noting x;..layersystem1.show  x ;", L"creating new layer, name=x", L"+x"},
        {L"layersystem1.create Noting x", L"layer already exists with name x", L""},
        {L"layersystem1.show", L"XScript: invalid parameter count", L""},
        {L"layersystem1.dance x", L"XScript: method not found", L""},
        {L"layersystem1", L"XScript: method not found", L""},
        {L"nobody.show x", L"XScript: cannot find object nobody", L""},
        {L"layersystem1.delete x", L"", L"/x-x"},
    };
    for (const auto& [line, log, expected] : cases) {
        Tests::LogLines lines;
        VorxenScript::Instance().ExecuteLine(line);
        EXPECT_EQ(TakeNotes(), expected) << StringUtil::ToUtf8(line);
        EXPECT_EQ(lines.Count(log) > 0, *log != 0) << StringUtil::ToUtf8(line);
    }
    input.Add({0, L"xscript", L"layersystem1.create Noting z"});
    layers.Update(0);
    EXPECT_TRUE(layers.GetLayer(L"z"));
    input.Clear();
    input.Add({4, L"xscript", L"layersystem1.create Noting masked"});
    // 6 includes the bit 4, so the entry is held back. It has to stay in the buffer, since after
    // Unmask(4) it runs without being added again.
    input.Mask(6);
    layers.Update(0);
    EXPECT_FALSE(layers.GetLayer(L"masked"));
    input.Unmask(4);
    layers.Update(0);
    EXPECT_TRUE(layers.GetLayer(L"masked"));
    // The mistakes in the cases above are logged, but an unknown kind of layer throws.
    EXPECT_THROW(VorxenScript::Instance().ExecuteLine(L"layersystem1.create Unknown y"), Exception);
}

}
