/*
 * Builds a dropdown from a head button and a column of option buttons that is shown or hidden. A
 * click on an option closes the list, stores its index, shows its text on the head and then raises
 * OnValueChanged. Create must come first, as the other methods use the head and list that it sets.
 */
#include "ui/support/dropdown_field.h"

#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "ui/theme/widgets.h"

namespace support {

namespace theme = ui::theme;

namespace {

constexpr float Height = 100;

ui::Button& AddButton(core::Transform& parent, const std::string& text, const theme::ButtonStyle& style) {
  auto& button = theme::CreateButton(parent, text, style);
  // The column stretches its children, so the width can be 0.
  theme::RectOf(button).SetSize({0, Height});
  ui::Text& caption = theme::CaptionOf(button);
  ui::TextStyle letters = caption.Style();
  letters.size = 40;
  letters.capitals = false;  // some options are whole questions
  letters.wrap = ui::TextStyle::Wrap::Late;
  caption.SetStyle(letters);
  return button;
}

core::SceneObject& AddColumn(core::Transform& parent, std::string name) {
  core::SceneObject& column = ui::RectTransform::Create(std::move(name), &parent).GetObject();
  column.Add<ui::Column>(ui::StackStyle{.spacing = 8, .stretch = true});
  return column;
}

}  // namespace

DropdownField& DropdownField::Create(core::Transform& parent, std::string name) {
  core::SceneObject& object = AddColumn(parent, std::move(name));
  auto& field = object.Add<DropdownField>();
  field._head = &AddButton(object.GetTransform(), "", theme::ButtonStyle::Blue);
  field._head->GetObject().name = "chosen";
  field._head->Clicked.Add<&DropdownField::Toggle>(&field);
  field._list = &AddColumn(object.GetTransform(), "options");
  field._list->SetActive(false);
  return field;
}

void DropdownField::SetOptions(const std::vector<std::string>& texts) {
  _texts = texts;
  _clicks.clear();
  for (core::Transform& old : _list->GetTransform().Children()) old.GetObject().Destroy();
  for (int32_t index = 0; const std::string& text : texts) {
    ui::Button& option = AddButton(_list->GetTransform(), text, theme::ButtonStyle::Grey);
    option.GetObject().name = "option";
    // The index is copied, as the loop goes on counting. The value is set before the event, so
    // listeners that read Value get the new one.
    _clicks.push_back(option.Clicked.Add([this, index] {
      Toggle();
      SetValue(index);
      OnValueChanged(index);
    }));
    ++index;
  }
  SetValue(0);
}

void DropdownField::SetValue(int32_t index) {
  _value = index;
  // A negative index such as -1 becomes a huge size_t, so one comparison covers both ends; the
  // head's text is then empty, but Value returns the index.
  const auto at = static_cast<size_t>(index);
  theme::CaptionOf(*_head).SetText(at < _texts.size() ? _texts[at] : "");
}

void DropdownField::SetInteractible(bool interactible) {
  _head->SetInteractable(interactible);
  theme::Dress(*_head, interactible ? theme::ButtonStyle::Blue : theme::ButtonStyle::Grey);
  // Unlocking doesn't open the list again.
  if (!interactible) _list->SetActive(false);
}

void DropdownField::Toggle() { _list->SetActive(!_list->IsActiveSelf()); }

}  // namespace support
