/*
 * Wraps CEGUI's spinner so that code can set its range and value and hear of changes.
 */
#include "gui/slots/Spinner.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The cast gives null for a window of another type; the methods then do nothing and GetValue
// returns 0.
Spinner::Spinner(View view) : spinner(dynamic_cast<CEGUI::Spinner*>(view.Get())) {}

void Spinner::Reset(int least, int most, int value) const {
    if (!spinner) return;
    // The limits go first, since CEGUI holds a new value within them.
    spinner->setMinimumValue(least);
    spinner->setMaximumValue(most);
    SetValue(value);
}

// What is typed next takes its place.
void Spinner::SetValue(int value) const {
    if (!spinner) return;
    spinner->setCurrentValue(value);
    auto& field = static_cast<CEGUI::Editbox&>(*spinner->getChild(CEGUI::Spinner::EditboxName));
    field.setText(std::to_string(value));
    field.setCaretIndex(field.getText().size());
    field.setSelection(0, field.getText().size());
}

int Spinner::GetValue() const { return spinner ? int(spinner->getCurrentValue()) : 0; }

void Spinner::OnChange(std::function<void()> command) const {
    if (spinner) spinner->subscribeEvent(CEGUI::Spinner::EventValueChanged, [command] { command(); });
}

}
