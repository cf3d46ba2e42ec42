#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace CEGUI {
class Window;
}

namespace Kesk::Vorxen::MirvoCEGUI {

// What a box says and asks. Its texts are shown as they are: translate before, join names after.
struct MessageBox {
    struct Answer {
        std::wstring text;
        std::function<void()> act = {}; // the box is gone then, unless it has a field
    };

    std::wstring text;
    std::vector<Answer> answers = {};   // the last one is the main one; none: one that only closes
    float seconds = 0;                  // above 0 the box closes by itself
    std::function<void()> expired = {}; // then
    bool edit = false;                  // with a field to type in
};

// The question boxes over all other windows.
class MessageBoxManager {
public:
    ~MessageBoxManager();

    int Show(MessageBox box);
    void Hide(int id);
    void HideAll();
    bool IsShown(int id) const { return boxes.contains(id); }
    int GetActiveMessageBoxCount() const { return int(boxes.size()); }

    // What stands in the box's field.
    std::wstring GetInput(int id) const;

    void Update(float seconds);

private:
    struct Shown {
        MessageBox box;
        CEGUI::Window* window;
        float left;
    };

    void Answer(int id, size_t answer);

    std::map<int, Shown> boxes;
    int lastId = 0;
};

}
