/*
 * Sorts a stroke's normalized speed into weak, regular or strong, and gives the message and colour
 * that tell the player which it was.
 */
#include "modes/practice/practice_util.h"

#include "presentation/hud/messages/capitals.h"

namespace modes::PracticeUtil {

using match::StrokeStrength;

// Both limits belong to the weaker side: 0.5 is still weak, 0.75 still regular, and 0.76 is
// strong.
StrokeStrength GetStrokeStrength(float normalizedStrokeSpeed) {
  constexpr float regular = 0.5f, strong = 0.75f;
  if (normalizedStrokeSpeed > strong) return StrokeStrength::Strong;
  return normalizedStrokeSpeed > regular ? StrokeStrength::Regular : StrokeStrength::Weak;
}

// The key is chosen by strength; whatever is neither weak nor strong gets the regular message.
ui::LocalizedString GetStrokeSpeedMessage(StrokeStrength strength) {
  return presentation::InCapitals(strength == StrokeStrength::Weak     ? "tutorial_weak_shot"
                                  : strength == StrokeStrength::Strong ? "tutorial_strong_shot"
                                                                       : "tutorial_regular_shot");
}

core::Color GetMessageColor(StrokeStrength strength) {
  if (strength == StrokeStrength::Weak) return {1, 1, 1, 1};
  if (strength == StrokeStrength::Strong) return {0.91764706f, 0.32156864f, 0.32156864f, 1};
  return {1, 0.92156863f, 0.015686275f, 1};
}

}  // namespace modes::PracticeUtil
