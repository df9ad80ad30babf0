/*
 * Builds a row with an "off" ball icon, the animated ball and its stack plate, and turns the state
 * of a signature move into their animations. SetupAttribute stores the flags that later decide
 * which animation SetSignatureMoveIconActive starts, so it must run first. Stack amounts come in
 * separately.
 */
#include "presentation/hud/skills/signature_move_view.h"

#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "ui/theme/widgets.h"

namespace presentation {

GameplaySignatureMoveView& GameplaySignatureMoveView::Create(core::Transform& parent, bool isPlayer) {
  constexpr float size = SignatureMoveRudaraBallHudAnimations::Size;
  auto& row = ui::RectTransform::Create("signatureMove", &parent);
  row.SetSize({size, size});
  row.FitContent(true, false);
  // The other player's row is reversed, so one creation order gives mirrored layouts.
  row.GetObject().Add<ui::Row>(ui::StackStyle{.spacing = -8, .reversed = !isPlayer});
  auto& view = row.GetObject().Add<GameplaySignatureMoveView>();
  view._noSignatureMoveImage = &ui::theme::CreateIcon(row, "string_ball_off", size).GetObject();
  view._rudaraBallHudAnimations = &SignatureMoveRudaraBallHudAnimations::Create(row);
  view._stacksHudAnimations =
      &SignatureMoveStacksHudAnimations::Create(row, *view._rudaraBallHudAnimations, isPlayer);
  view._rudaraBallHudAnimations->SetStacks(*view._stacksHudAnimations);
  view.SetupAttribute(false, false, false);
  return view;
}

void GameplaySignatureMoveView::SetupAttribute(bool hasSignatureMove, bool signatureMoveHasStack,
                                               bool signatureMoveHasPercentage) {
  _isStackable = signatureMoveHasStack;
  _isPercentage = signatureMoveHasPercentage;
  _rudaraBallHudAnimations->GetObject().SetActive(hasSignatureMove);
  _noSignatureMoveImage->SetActive(!hasSignatureMove);
  _stacksHudAnimations->GetObject().SetActive(false);
}

// Stops both animations before starting the next. A stackable move goes out through its plate,
// which then greys the ball; the ball is deactivated directly only for a move without stacks.
void GameplaySignatureMoveView::SetSignatureMoveIconActive(bool active) {
  _rudaraBallHudAnimations->KillAnimations();
  _stacksHudAnimations->KillAnimations();
  if (active) {
    _stacksHudAnimations->GetObject().SetActive(_isStackable);
    _rudaraBallHudAnimations->SMActivation(_isStackable, _isPercentage);
  } else if (_isStackable) {
    _stacksHudAnimations->StacksMotionOut();
  } else {
    _rudaraBallHudAnimations->SMDeactivation();
  }
}

void GameplaySignatureMoveView::SetStackAmount(int32_t amount, float stackDelay) {
  // Keeps the new amount and compares it with the old one: 2 to 3 rolls up, 3 to 0 rolls down in
  // one go, and an equal amount starts nothing.
  const int32_t last = std::exchange(_lastStackValue, amount);
  if (amount > last) _stacksHudAnimations->IncreaseStacks(amount, stackDelay);
  if (amount < last) _stacksHudAnimations->DecreaseStacks(amount, stackDelay);
}

}  // namespace presentation
