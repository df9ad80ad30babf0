/*
 * Turns a move's physics at one level into a sorted list of attributes, and formats their values
 * and labels as text. ParseAttributeData goes through a fixed list of types, reads each value with
 * ValueOf and drops zeros, which stand for both absent and hidden attributes. Values keep the unit
 * of their source, a share, a multiplier or a count, so ValueText has to choose the format by
 * type.
 */
#include "ui/screens/signaturemoves/move_attributes.h"

#include "metagame/model/items/metagame_signature_moves_config.h"
#include "ui/kit/localization/localized_string_extensions.h"

namespace ui {

using enum AttributeIdentifierType;
using match::SignatureMoveType;
using metagame::SignatureMovePhysics;

namespace {

// Only types listed here can appear. The order matters too: it decides between attributes of equal
// value, because the sort is stable.
constexpr AttributeIdentifierType SignatureMoveRelevantAttributes[] = {POWER_BUFF_SERVE,
                                                                       POWER_BUFF_BACKHAND,
                                                                       POWER_BUFF_FOREHAND,
                                                                       POWER_BUFF_VOLLEY,
                                                                       ACCURACY_BUFF_SERVE,
                                                                       ACCURACY_BUFF_BACKHAND,
                                                                       ACCURACY_BUFF_FOREHAND,
                                                                       ACCURACY_BUFF_VOLLEY,
                                                                       SPEED_BUFF_AGILITY,
                                                                       CONSUMPTION_BUFF_STAMINA,
                                                                       OPPONENT_STAMINA_CONSUMPTION,
                                                                       POWER_BUFF_ALL_STROKES,
                                                                       ACCURACY_BUFF_ALL_STROKES,
                                                                       MAX_POWER_BUFF_ALL_STROKES,
                                                                       MAX_ACCURACY_BUFF_ALL_STROKES,
                                                                       STROKE_COUNT_TO_ACTIVATE,
                                                                       STROKE_COUNT_ACTIVE,
                                                                       RALLIES_COUNT_ACTIVE,
                                                                       OUTER_LINE_VALUE,
                                                                       INNER_LINE_VALUE,
                                                                       STROKE_COUNT_TO_DEACTIVATE,
                                                                       MOVE_SPEED_BUFF,
                                                                       CRITICAL_GUARANTEED,
                                                                       CHANCE_ACTIVATE,
                                                                       STROKES_TO_MAX};

// Returns 0 if the move has no such attribute.
float ValueOf(AttributeIdentifierType type, const SignatureMovePhysics& at) {
  switch (type) {
    case CONSUMPTION_BUFF_STAMINA: return at.MaxStaminaConsumptionReduction;
    case OPPONENT_STAMINA_CONSUMPTION: return at.OpponentStaminaPercentageToStartReduction;
    case STROKE_COUNT_TO_ACTIVATE: return static_cast<float>(at.NumberOfStrokesToActivate);
    case STROKE_COUNT_ACTIVE: return static_cast<float>(at.NumberOfStrokesActive);
    case RALLIES_COUNT_ACTIVE: return static_cast<float>(at.NumberOfRallies);
    case OUTER_LINE_VALUE: return static_cast<float>(at.OuterLineStackValue);
    case INNER_LINE_VALUE: return static_cast<float>(at.InnerLineStackValue);
    case STROKE_COUNT_TO_DEACTIVATE: return static_cast<float>(at.NumberOfStrokesToDeactivate);
    case MOVE_SPEED_BUFF: return at.MoveSpeedBuff;
    case CRITICAL_GUARANTEED: return at.CriticalGuaranteedMultiplier;
    case CHANCE_ACTIVATE: return at.ChanceActivate;
    // A stack below 1 counts as absent, so ParseAttributeData leaves the attribute out.
    case STROKES_TO_MAX: return at.MaxStack >= 1 ? at.MaxStack : 0;
    default: {
      // The remaining types are looked up as stroke attributes, which carry both power and
      // accuracy. The larger one is the value, so 1.2 and 0 give 1.2.
      const match::StrokeAttributes stroke = at.GetStrokeAttributePhysics(type);
      return std::max(stroke.Power, stroke.Accuracy);
    }
  }
}

// Hides attributes that the move's description, or another attribute, explains better.
bool IsAttributeHidden(SignatureMoveType moveType, AttributeIdentifierType type) {
  // STROKES_TO_MAX is kept for TheBastion alone, and CHANCE_ACTIVATE is dropped for Smash360
  // alone.
  return (type == STROKES_TO_MAX && moveType != SignatureMoveType::TheBastion) ||
         (type == CHANCE_ACTIVATE && moveType == SignatureMoveType::Smash360);
}

}  // namespace

int32_t Percent(float share) {
  // Rounding comes before the cast, which would cut off the fraction: 1.15f - 1 times 100 is
  // slightly below 15 and would become 14. Halves follow the default rounding mode, so 0.125 gives
  // 12 and 0.375 gives 38.
  return static_cast<int32_t>(std::nearbyint(static_cast<double>(share * 100)));
}

std::string SignatureMoveAttributeData::ValueText() const {
  switch (Identifier.Type()) {
    case CONSUMPTION_BUFF_STAMINA:
    // These values are shares to take away, so they are used as they are: 0.3 gives "-30%".
    case OPPONENT_STAMINA_CONSUMPTION: return "-" + std::to_string(Percent(Value)) + "%";
    // A multiplier of 1 means no change, so only the part above it is shown: 1.5 gives "+50%".
    case CRITICAL_GUARANTEED: return "+" + std::to_string(Percent(Value - 1)) + "%";
    case STROKES_TO_MAX: return core::FormatNumber(Value, "0.##");
    default: return std::to_string(Percent(Value - 1)) + "%";
  }
}

LocalizedString SignatureMoveAttributeData::TableLabel() const {
  LocalizedString label = ToUpper(Identifier.GetAttributeLabel());
  // The sub-label is added after ToUpper, so it keeps its own case on the second line.
  if (const auto below = Identifier.GetSubAttributeLabel()) label.Text += "\n" + below->Text;
  return label;
}

SignatureMoveAttributes ParseAttributeData(const SignatureMovePhysics& physics, SignatureMoveType moveType) {
  SignatureMoveAttributes attributes;
  for (const AttributeIdentifierType type : SignatureMoveRelevantAttributes) {
    // Hidden attributes get 0, so the check below removes them together with those the move lacks.
    const float value = IsAttributeHidden(moveType, type) ? 0 : ValueOf(type, physics);
    if (value != 0) attributes.push_back({type, value, physics.MaxStack, physics.MaxPointsDifference});
  }
  // Compares raw numbers whatever their unit: a reduction of 0.3 comes before a multiplier of
  // 1.25, though its percentage is larger.
  std::ranges::stable_sort(attributes, {}, &SignatureMoveAttributeData::Value);
  return attributes;
}

bool HasIcon(const SignatureMoveAttributeData& attribute) {
  const AttributeIdentifierType type = attribute.Identifier.Type();
  // The range relies on the order of the enumerators in AttributeIdentifierType. Moving one, or
  // adding one between these two, changes which attributes have an icon.
  return type != OPPONENT_STAMINA_CONSUMPTION &&
         !(type >= CHANCE_ACTIVATE && type <= STROKE_COUNT_TO_DEACTIVATE);
}

}  // namespace ui
