#pragma once

#include "engine/ui/control.h"

namespace ui {

class Text;

enum class KeyboardStatus : uint8_t { Visible, Done, Cancelled, LostFocus };

// A text of one or several lines that the player types. A touch on it opens the keyboard.
class InputField : public Control {
 public:
  CLONEABLE(InputField)
  InputField() = default;
  InputField(const InputField& other);

  core::Ref<Text> text, placeholder;  // children
  core::Ref<Graphic> caret;
  size_t limit = 0;  // in 16-bit units, as the back end counts; 0: none
  bool severalLines = false;
  std::function<bool(char32_t)> accepts;  // null: every character

  const std::string& Value() const { return _value; }
  void SetValue(std::string_view value);

  void Focus();
  void Leave() { End(KeyboardStatus::LostFocus); }
  bool IsFocused() const { return Focused() == this; }
  static InputField* Focused();
  // True while a field is focused. If the back key ends it, true until that key is released, so that nobody
  // else reacts to the same press.
  static bool HasBackKey();
  KeyboardStatus Status() const { return _status; }
  static core::Rect KeyboardArea();  // what the on-screen keyboard covers, in the canvases' world

  core::Event<const std::string&> Changed;
  core::Event<KeyboardStatus> StatusChanged;
  core::Event<const std::string&> Ended;      // editing is over, whatever ended it
  core::Event<const std::string&> Submitted;  // with Return or the keyboard's own button

  void OnClick(const Pointer&) override { Focus(); }

 protected:
  void Awake() override;
  void OnDisable() override { Leave(); }
  void Update() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  void OnAnyPress(const Pointer& pointer);
  void End(KeyboardStatus status);
  void SetStatus(KeyboardStatus status);
  void Insert(std::u32string_view characters);
  void Erase(size_t at);
  void Write(std::u32string characters);
  void Show();
  void PlaceCaret();

  std::string _value, _before;
  std::u32string _characters;
  size_t _caretAt = 0;
  double _caretMoved = 0;
  KeyboardStatus _status = KeyboardStatus::LostFocus;
};

}  // namespace ui
