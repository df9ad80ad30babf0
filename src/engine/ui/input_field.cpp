/*
 * Lets the player edit a text with the frame's key strokes. One field at a time has the focus,
 * held in a static reference: Focus takes it from another field, and End gives it up and reports
 * how. While focused, Update turns strokes into insertions, erasures and caret moves. These edits
 * and SetValue go through Write, which keeps the characters and the UTF-8 value in step, shows
 * them and then raises Changed. Handlers may end the focus in the middle of this, so Update tests
 * it repeatedly.
 */
#include "engine/ui/input_field.h"

#include "engine/core/frame.h"
#include "engine/core/time.h"
#include "engine/core/utf8.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

namespace ui {

namespace utf8 = core::utf8;
using input::Input;
using input::Key;

namespace {
core::Ref<InputField> focused;
bool hasBackKey = false;  // stays true after the field has closed, until the key is released
}  // namespace

// Copies the settings and the value, but not this class's events, the caret's index or the status.
InputField::InputField(const InputField& other)
    : Control(other),
      text(other.text),
      placeholder(other.placeholder),
      caret(other.caret),
      limit(other.limit),
      severalLines(other.severalLines),
      accepts(other.accepts),
      _value(other._value),
      _characters(other._characters) {}

void InputField::OnCloned(const core::Copies& copies) {
  copies.Follow(text);
  copies.Follow(placeholder);
  copies.Follow(caret);
}

InputField* InputField::Focused() { return focused.Get(); }

bool InputField::HasBackKey() { return hasBackKey || Focused(); }

core::Rect InputField::KeyboardArea() {
  const core::Vector2 size = Canvas::ScreenSize();
  // Applies the keyboard's share of the screen's height to the canvas: 800 of 2400 pixels on a
  // canvas 1920 high gives 640, from -960 upwards.
  return {-size.x / 2, -size.y / 2, size.x, size.y * Input::KeyboardHeight() / Input::ScreenSize().y};
}

void InputField::Awake() {
  // Static, so that all fields share one callback. As it runs at the end of the frame, HasBackKey
  // stays true throughout the frame in which the key is released.
  static const core::Connection letGo = core::Frame::Add(core::Phase::EndOfFrame, "back key of a text field",
                                                         [] { hasBackKey &= Input::IsDown(Key::Back); });
  Pointers::Pressed.Add<&InputField::OnAnyPress>(this);
  Show();
}

void InputField::SetValue(std::string_view value) {
  std::u32string characters = utf8::Characters(value);
  // The caret keeps its distance to the end.
  const size_t behindCaret = _characters.size() - std::min(_characters.size(), _caretAt);
  // With 5 characters and the caret at 3, two lie behind it, so a new value of 8 characters puts
  // it at 6, and one of a single character at 0.
  _caretAt = characters.size() - std::min(characters.size(), behindCaret);
  Write(std::move(characters));
}

void InputField::Focus() {
  if (!IsInteractable() || IsFocused()) return;
  if (InputField* other = Focused()) other->Leave();
  focused = this;
  _before = _value;
  _caretAt = _characters.size();
  _caretMoved = core::Time::UnscaledNow();
  Input::KeyboardRequested(true);
  SetStatus(KeyboardStatus::Visible);
}

void InputField::End(KeyboardStatus status) {
  if (!IsFocused()) return;
  // Cleared before the handlers run, so that an End called by one of them returns at once.
  focused = nullptr;
  Input::KeyboardRequested(false);
  if (caret) caret->SetEnabled(false);
  // A handler may destroy the field, so the steps after it ask this reference before they touch
  // members.
  const core::Ref<InputField> self = this;
  SetStatus(status);
  if (self && status == KeyboardStatus::Cancelled) SetValue(_before);
  if (self && status == KeyboardStatus::Done) Submitted(_value);
  if (self) Ended(_value);
}

void InputField::SetStatus(KeyboardStatus status) {
  if (std::exchange(_status, status) != status) StatusChanged(status);
}

void InputField::OnAnyPress(const Pointer& pointer) {
  if (!IsFocused()) return;
  const Graphic* graphic = Pointers::At(pointer.place);
  if (!graphic || !graphic->GetTransform().IsChildOf(GetTransform())) Leave();
}

void InputField::Update() {
  if (!IsFocused()) return;
  std::u32string written;  // inserted at once, as it may be a whole page that was pasted
  const auto insertWritten = [&] { Insert(std::exchange(written, {})); };
  for (size_t i = 0; i < Input::Strokes().size() && IsFocused(); ++i) {
    const input::Stroke stroke = Input::Strokes()[i];
    if (stroke.character) written += stroke.character;
    // What was typed so far must go in before the key moves the caret or erases something.
    if (stroke.key != Key::None) insertWritten();
    switch (stroke.key) {
      case Key::Backspace:
        if (_caretAt > 0) Erase(--_caretAt);
        break;
      case Key::Delete: Erase(_caretAt); break;
      case Key::Left: _caretAt -= _caretAt > 0; break;
      case Key::Right: _caretAt += _caretAt < _characters.size(); break;
      case Key::Home: _caretAt = 0; break;
      case Key::End: _caretAt = _characters.size(); break;
      case Key::Return:
      case Key::KeypadEnter: severalLines ? Insert(U"\n") : End(KeyboardStatus::Done); break;
      case Key::Back:
        hasBackKey = true;
        End(KeyboardStatus::Cancelled);
        break;
      default: continue;
    }
    _caretMoved = core::Time::UnscaledNow();
  }
  if (!IsFocused()) return;
  insertWritten();
  if (IsFocused()) PlaceCaret();
}

void InputField::Insert(std::u32string_view characters) {
  // Counts 16-bit units: with a limit of 10 and 9 used, 1 is left. A character above 0xFFFF takes
  // 2 and ends the loop, so those after it are dropped too.
  size_t room = limit > 0 ? limit - std::min(limit, utf8::Utf16Length(_value)) : SIZE_MAX;
  std::u32string inserted;
  for (const char32_t character : characters) {
    if (character < U' ' && !(severalLines && character == U'\n')) continue;
    if (accepts && !accepts(character)) continue;
    const size_t length = character > 0xFFFF ? 2 : 1;
    if (length > room) break;
    room -= length;
    inserted += character;
  }
  if (inserted.empty()) return;
  std::u32string all = _characters;
  all.insert(_caretAt, inserted);
  // Moved before Write, because a Changed handler may already set another value and place the
  // caret anew.
  _caretAt += inserted.size();
  _caretMoved = core::Time::UnscaledNow();
  Write(std::move(all));
}

void InputField::Erase(size_t at) {
  if (at >= _characters.size()) return;
  std::u32string characters = _characters;
  characters.erase(at, 1);
  Write(std::move(characters));
}

void InputField::Write(std::u32string characters) {
  if (characters == _characters) return;
  _characters = std::move(characters);
  _value = utf8::Text(_characters);
  Show();
  Changed(_value);
}

void InputField::Show() {
  if (text) {
    text->SetTags(false);  // players' words are never markup
    text->SetText(_value);
  }
  if (placeholder) placeholder->SetEnabled(_value.empty());
  if (caret) caret->SetEnabled(IsFocused());
}

void InputField::PlaceCaret() {
  if (!caret || !text) return;
  // Visible in the first half of each second since the caret last moved, so it shows right after a
  // key: at 0.3 seconds it is on, at 1.7 off.
  const bool shows = std::fmod(core::Time::UnscaledNow() - _caretMoved, 1.0) < 0.5;
  if (caret->IsEnabled() != shows) caret->SetEnabled(shows);
  // An empty field is laid out as if it held a letter, to find where its text will begin.
  const TextLayout first =
      _characters.empty() ? TextLayout({.text = "x"}, text->ShownStyle(), text->Area().Size()) : TextLayout();
  const TextLayout& layout = _characters.empty() ? first : text->Layout();
  const core::Vector2 middle = text->Area().Center();
  const TextLayout::Line& last = layout.Lines().back();
  // Starts from the end of the last line, which holds unless a letter has the caret's index; then
  // the caret goes to that letter's pen.
  core::Vector2 at = middle + core::Vector2{last.left + last.width, last.baseline + last.size * 0.36f};
  for (const TextLayout::Letter& letter : layout.Letters())
    if (letter.character == _caretAt) {
      at = middle + letter.pen + core::Vector2{0, letter.size * 0.36f};
      break;
    }
  const core::Vector3 place = text->GetTransform().ToWorld({at.x, at.y, 0});
  if (caret->GetTransform().Position() != place) caret->GetTransform().SetPosition(place);
}

}  // namespace ui
