/*
 * Runs the chat button and the panel from which a player sends emojis and quick messages or mutes
 * the chat. Create builds the objects, and SetContent fills the panel with buttons. Clicks,
 * touches outside, the back action and the gamepad then open and close it through EnablePanel and
 * DisablePanel. _panelIsActive turns true when the opening animation ends and false as soon as
 * closing begins, so input within the panel depends on it. _highlighted is an index into _buttons,
 * or -1 for none.
 */
#include "presentation/hud/expressions/gameplay_emoji_panel_view.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointers.h"
#include "foundation/client/gamepad_cursor.h"
#include "foundation/client/gamepad_input.h"
#include "presentation/hud/expressions/emoji_assets_collection.h"
#include "ui/sound/button_sound_player.h"
#include "ui/theme/widgets.h"

namespace presentation {

using core::Color;
using core::Vector2;
using core::Vector3;
using input::GamepadButton;
using ui::RectTransform;

namespace {

constexpr float kSpeechGridRowOffset = 25, kHighlightScale = 1.15f;
constexpr int32_t kSpeechColumns = 2, kEmojiColumns = 4;
constexpr float kTouchToClose = 0.025f;  // seconds
constexpr Color kClosed = Color::White, kOpen{0.5f, 0.5f, 0.5f, 1};

// Stretches the grid across the panel with 36 units free on each side. `top` counts downwards from
// the panel's upper edge: a top of 120 and a height of 300 span from -120 to -420.
RectTransform& CreateGrid(RectTransform& panel, const char* name, float top, float height,
                          const ui::GridStyle& style) {
  RectTransform& grid = RectTransform::Create(name, &panel);
  grid.SetAnchors({0, 1}, {1, 1});
  grid.SetOffsets({36, -top - height}, {-36, -top});
  grid.GetObject().Add<ui::Grid>(style);
  return grid;
}

}  // namespace

GameplayEmojiPanelView& GameplayEmojiPanelView::Create() {
  auto& view = ui::Canvas::Create("GameplayEmojiPanelView").GetObject().Add<GameplayEmojiPanelView>();
  view.CreatePanel();
  view.CreateChatButton();
  return view;
}

void GameplayEmojiPanelView::CreateChatButton() {
  constexpr float size = 136;
  ui::Image& button = ui::theme::CreatePanel(
      *this, {size, size},
      ui::theme::ButtonSurface(ui::theme::Tone::Blue, size / 2).Border(5, ui::theme::Tone::Blue.foot));
  button.GetRect().SetAnchors({1, 0}, {1, 0});
  button.GetRect().SetOffset({-120, 168});
  ui::theme::CreateIcon(button, "chat", 84);
  _chatBlockedIcon = &ui::theme::CreateIcon(button, "blocked", 132).GetObject();
  button.GetObject().name = "ChatButton";
  _chatButtonImage = &button;
  Own(button.GetObject().Add<ui::Button>().Clicked.Add([this] { OnChatButtonClick(); }));
  // Scaled to nothing until DisplayEmojiPanelView lets it grow.
  button.GetTransform().SetLocalScale({0, 0, 1});
}

void GameplayEmojiPanelView::CreatePanel() {
  constexpr Vector2 size{760, 830};
  ui::Image& panel = ui::theme::CreatePanel(*this, size, ui::theme::DarkPanel);
  RectTransform& place = panel.GetRect();
  place.SetAnchors({1, 0}, {1, 0});
  place.SetPivot({0.9f, 0});  // grows out of the button
  // With the pivot at 0.9, a tenth of the width, 76 units, lies to its right. The offset of -112
  // therefore leaves the panel's right edge 36 units from the anchor.
  place.SetOffset({-size.x * 0.1f - 36, 262});
  _panel = &panel.GetObject();

  // The switch that mutes the chat
  ui::Image& track = ui::theme::CreatePanel(panel, {132, 68}, ui::Surface(Color::White, 34));
  track.GetRect().SetAnchors({1, 1}, {1, 1});
  track.GetRect().SetOffset({-108, -66});
  track.touchMargin = 20;
  track.GetObject().name = "MuteToggle";
  Own(track.GetObject().Add<ui::Button>().Clicked.Add([this] { OnBlockButtonClick(); }));
  _btOnOff = &track;
  ui::Image& knob = ui::theme::CreatePanel(
      track, {64, 64}, ui::Surface({Color::White, ui::theme::Rgb(0xDCE7FA)}, 32).Shadow(6, 3));
  // The knob covers part of the track, so it must let touches through to the track's button.
  knob.takesTouches = false;
  _btToggleOnOff = &knob.GetRect();
  ui::Image& sign = ui::theme::CreateIcon(panel, "chat", 64);
  sign.GetRect().SetAnchors({1, 1}, {1, 1});
  sign.GetRect().SetOffset({-220, -66});

  // Eight emojis make two rows of four: 2 * 140 + 16 = 296 units, which fits the height of 300.
  _panelEmojiHolder = &CreateGrid(place, "Emojis", 120, 300,
                                  {.columns = kEmojiColumns, .cell = {0, 140}, .spacing = {8, 16}});
  // Six messages make three rows: 3 * 96 + 2 * 20 = 328 units of the 340. The left padding of 50
  // leaves room for the third row, which SetContent shifts by that much.
  _panelSpeechBubbleHolder =
      &CreateGrid(place, "SpeechBubbles", 456, 340,
                  {.columns = kSpeechColumns, .cell = {0, 96}, .spacing = {18, 20}, .padding = {.left = 50}});
}

void GameplayEmojiPanelView::AttachTo(ui::View& screen, Vector2 middle, Vector2 size) {
  constexpr float inFront = 0.4f;  // in front of the screen, but behind whatever it opens
  AddAsSubview(&screen, ui::RelativeViewPlacement::SameLevel, inFront);
  RectTransform& button = _chatButtonImage->GetRect();
  _chatButtonImage->surface = ui::theme::ButtonSurface(ui::theme::Tone::Blue);
  button.SetAnchors({0.5f, 0}, {0.5f, 0});
  button.SetSize(size);
  button.SetOffset(middle);
  RectTransform& panel = *RectTransform::Of(&_panel->GetTransform());
  panel.SetAnchors({0.5f, 0}, {0.5f, 0});
  // The panel's pivot is at its bottom, so it begins 26 units above the button's upper edge: for a
  // height of 100, at 76 above `middle`.
  panel.SetOffset(middle + Vector2{0, size.y / 2 + 26});
}

// Sprites and messages are matched to their data by index. A list shorter than its data makes at()
// throw; surplus entries are ignored. It may be called again, as the old buttons are replaced.
void GameplayEmojiPanelView::SetContent(const std::vector<EmojiData>& emojiData,
                                        const std::vector<std::shared_ptr<ui::Sprite>>& emojiSprites,
                                        const std::vector<SpeechBubbleData>& speechBubbleData,
                                        const std::vector<std::string>& speechBubbleMessages,
                                        const ExpressionButton::Callback& messageCallback, bool isMute,
                                        std::function<void()> muteCallback) {
  // Holds its own copy of the callback, because the buttons keep this function after SetContent
  // has returned.
  const auto send = [this, messageCallback](const std::string& id) {
    messageCallback(id);
    DisablePanel();
  };
  ForEachButton([](ExpressionButton& old) { old.GetObject().Destroy(); });
  _buttons.clear();
  for (size_t i = 0; i < emojiData.size(); ++i) {
    auto& button = EmojiButtonView::Create(*_panelEmojiHolder);
    button.Setup(emojiData[i].EmojiId, emojiSprites.at(i), send);
    _buttons.emplace_back(&button);
  }
  for (size_t i = 0; i < speechBubbleData.size(); ++i) {
    auto& button = SpeechBubbleButtonView::Create(*_panelSpeechBubbleHolder);
    button.Setup(speechBubbleData[i].MessageId, speechBubbleMessages.at(i), send);
    // The division drops the remainder, so it gives the row: messages 0 and 1 stay, 2 and 3 move
    // 25 to the left, 4 and 5 move 50.
    button.SetupOffset(-kSpeechGridRowOffset * float(i / size_t(kSpeechColumns)));
    _buttons.emplace_back(&button);
  }
  Highlight(-1);
  _muteCallback = std::move(muteCallback);
  // Has to follow the creation of the buttons, since it enables or disables each of them.
  ShowMuteState(isMute);
  _panel->SetActive(false);
}

void GameplayEmojiPanelView::ForEachButton(const std::function<void(ExpressionButton&)>& call) {
  for (const auto& button : _buttons)
    if (button) call(*button);
}

void GameplayEmojiPanelView::ShowMuteState(bool isMute) {
  _chatBlocked = isMute;
  _btOnOff->surface.fill = isMute ? ui::theme::Tone::Grey.Fill() : ui::theme::Tone::Green.Fill();
  // Used as anchor and pivot alike, so the knob lies flush with the track's left end when muted
  // and its right end otherwise, whatever its width.
  const Vector2 side{isMute ? 0.f : 1.f, 0.5f};
  _btToggleOnOff->SetAnchors(side, side);
  _btToggleOnOff->SetPivot(side);
  _btToggleOnOff->SetOffset({0, -4});
  ForEachButton([&](ExpressionButton& button) { isMute ? button.Disable() : button.Enable(); });
  _chatBlockedIcon->SetActive(isMute);
}

void GameplayEmojiPanelView::DisplayEmojiPanelView() {
  core::TweenLocalScale(_chatButtonImage->GetTransform(), Vector3::One, 0.3f).Eased(core::Ease::OutBack);
}

void GameplayEmojiPanelView::HideEmojiPanelView() {
  core::TweenLocalScale(_chatButtonImage->GetTransform(), {0, 0, 1}, 0.15f);
  if (_panelIsActive) DisablePanel();
}

void GameplayEmojiPanelView::OnChatButtonClick() {
  ui::ButtonSoundPlayer::PlaySound(ui::ButtonSoundType::Default);
  _panelIsActive ? DisablePanel() : EnablePanel();
}

void GameplayEmojiPanelView::OnBlockButtonClick() {
  ui::ButtonSoundPlayer::PlaySound(ui::ButtonSoundType::Select);
  // The callback isn't told the new state. It has to toggle the mute itself, in step with the flip
  // of _chatBlocked below.
  if (_muteCallback) _muteCallback();
  ShowMuteState(!_chatBlocked);
}

void GameplayEmojiPanelView::OnBackPressed() {
  if (_panelIsActive) DisablePanel();
}

void GameplayEmojiPanelView::EnablePanel() {
  _touchTime = 0;
  // Stops a closing animation that is still running, whose end would deactivate the panel now
  // being opened.
  if (_panelAnimation) _panelAnimation->Kill();
  _panel->SetActive(true);
  _panel->GetTransform().SetLocalScale({0, 0, 1});
  // The flag waits for the end of the animation, so touches outside don't close the panel while it
  // is still growing.
  _panelAnimation = &core::TweenLocalScale(_panel->GetTransform(), Vector3::One, 0.22f)
                         .Eased(core::Ease::OutBack, 1.2f)
                         .OnEnd([this] { _panelIsActive = true; });
  _chatButtonImage->color = kOpen;
}

void GameplayEmojiPanelView::DisablePanel() {
  _touchTime = 0;
  // Cleared before the panel has shrunk, so that touches and the gamepad stop acting on it at
  // once. The object itself stays active until the animation ends.
  _panelIsActive = false;
  Highlight(-1);
  if (_panelAnimation) _panelAnimation->Kill();
  _panelAnimation = &core::TweenLocalScale(_panel->GetTransform(), {0, 0, 1}, 0.12f).OnEnd([this] {
    _panel->SetActive(false);
  });
  _chatButtonImage->color = kClosed;
}

void GameplayEmojiPanelView::Update() {
  CloseOnTouchOutside();
  FollowGamepad();
}

void GameplayEmojiPanelView::CloseOnTouchOutside() {
  // DisablePanel clears _panelIsActive, which also ends this loop.
  for (size_t touches = input::Input::Touches().size(); touches > 0 && _panelIsActive; --touches) {
    if (UIClick(input::Input::PointerPosition())) return;
    // With one finger at 60 frames a second, the first frame gives about 0.017 and the second
    // 0.033, which passes the limit of 0.025 and closes the panel.
    _touchTime += float(core::Time::Delta());
    if (_touchTime > kTouchToClose) DisablePanel();
  }
}

// Anything within this view counts, the chat button included. Otherwise a press on that button
// would close the panel as a touch outside, and its click could open it again.
bool GameplayEmojiPanelView::UIClick(Vector2 pixel) const {
  std::vector<ui::Graphic*> touched;
  ui::Pointers::AllAt(ui::Pointers::ToWorld(pixel), touched);
  return std::ranges::any_of(
      touched, [this](ui::Graphic* graphic) { return graphic->GetTransform().IsChildOf(GetTransform()); });
}

void GameplayEmojiPanelView::FollowGamepad() {
  const input::Gamepad* gamepad = foundation::GamepadInput::Current();
  if (!gamepad) return;
  // While the gamepad has the cursor, for example in a popup over the match, this button goes back instead.
  if (gamepad->WasPressed(GamepadButton::East))
    _openOnCircleRelease = !_panel->IsActiveSelf() && foundation::GamepadCursor::Suppressed;
  // The exchange clears the flag, so each press opens the panel at most once. A press made while
  // the panel was showing leaves the flag false, and its release opens nothing.
  if (gamepad->WasReleased(GamepadButton::East) && std::exchange(_openOnCircleRelease, false)) {
    EnablePanel();
    // Gives the gamepad a place to start. A panel opened by touch has no highlight, so the
    // directions and the South button do nothing there.
    Highlight(0);
  }
  const auto axis = [&](GamepadButton up, GamepadButton down) {
    // Gives 1, -1 or 0; opposite directions held together cancel out.
    return float(gamepad->IsDown(up)) - float(gamepad->IsDown(down));
  };
  const Vector2 dpad{axis(GamepadButton::Right, GamepadButton::Left),
                     axis(GamepadButton::Up, GamepadButton::Down)};
  // Only a step away from the centre counts, so holding a direction moves the highlight once, and
  // rolling from one direction to another doesn't move it.
  const bool isNew = dpad != Vector2{} && _lastDpad == Vector2{};
  // Stored before the return below, so that a direction already held when the panel becomes active
  // isn't taken for a new one.
  _lastDpad = dpad;
  if (!_panelIsActive || _highlighted < 0) return;
  if (isNew) Highlight(NearestButton(dpad.Normalized()));
  // Goes through OnClick, so a muted chat sends nothing here either. Sending closes the panel and
  // resets _highlighted, so nothing after this should use the index.
  if (gamepad->WasPressed(GamepadButton::South)) _buttons[size_t(_highlighted)]->OnClick();
}

void GameplayEmojiPanelView::Highlight(int32_t index) {
  const auto scale = [this](int32_t button, float to) {
    if (button >= 0 && size_t(button) < _buttons.size())
      _buttons[size_t(button)]->GetTransform().SetLocalScale(Vector3::One * to);
  };
  // The old button must shrink back before _highlighted changes. Indices outside the list, such as
  // -1, are skipped by `scale`.
  scale(_highlighted, 1);
  // An index past the end becomes -1, so Highlight(0) on an empty panel highlights nothing.
  _highlighted = index < int32_t(_buttons.size()) ? index : -1;
  scale(_highlighted, kHighlightScale);
}

// Returns the nearest button in this direction, and prefers those straight ahead.
int32_t GameplayEmojiPanelView::NearestButton(Vector2 direction) const {
  // Needs a valid _highlighted, which FollowGamepad checks before it calls.
  const Vector3 from = _buttons[size_t(_highlighted)]->GetTransform().Position();
  float best = std::numeric_limits<float>::max();
  int32_t nearest = _highlighted;
  for (int32_t i = 0; i < int32_t(_buttons.size()); ++i) {
    const ExpressionButton& button = *_buttons[size_t(i)];
    if (i == _highlighted || !button.GetObject().IsActive()) continue;
    const Vector3 way = button.GetTransform().Position() - from;
    const float along = direction.x * way.x + direction.y * way.y;
    // Leaves out buttons behind the current one or level with it, as seen in this direction.
    if (along <= 0.01f) continue;
    // The distance ahead plus twice the distance to the side, as `direction` has length 1.
    // Pressing right, a button 3 ahead scores 3, while one 1 ahead and 1.5 to the side scores 1 +
    // 3 = 4 and loses, though it is closer.
    const float score = along + 2 * std::abs(direction.y * way.x - direction.x * way.y);
    // On equal scores the button earlier in the list stays.
    if (score >= best) continue;
    best = score;
    nearest = i;
  }
  // Still the current button if none lies that way, so the highlight stays put.
  return nearest;
}

}  // namespace presentation
