#include "ui/cards/item_attribute_data.h"

#include "engine/core/log.h"
#include "engine/ui/sprite.h"
#include "metagame/model/items/item_config.h"
#include "metagame/model/items/metagame_attributes_config.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/colors.h"

namespace ui {

using enum AttributeIdentifierType;

namespace {

// Empty texts are empty on purpose. Null ones count as missing and are logged.
struct AttributeTexts {
  AttributeIdentifierType type = NONE;
  const char *icon = nullptr, *label = nullptr, *subLabel = nullptr, *description = nullptr;
};

constexpr AttributeTexts kTexts[] = {
    {POWER, "icnPower"},
    {ACCURACY, "icnAccuracy"},
    {SERVE, "icnServe", "attribute_serve_label", nullptr, "attribute_serve_description"},
    {VOLLEY, "icnVolley", "attribute_volley_label", nullptr, "attribute_volley_description"},
    {BACKHAND, "icnBackhand", "attribute_backhand_label", nullptr, "attribute_backhand_description"},
    {FOREHAND, "icnForehand", "attribute_forehand_label", nullptr, "attribute_forehand_description"},
    {SPEED, "icnSpeed", "attribute_agility_label", nullptr, "attribute_agility_description"},
    {STAMINA, "icnStamina", "attribute_stamina_label", nullptr, "attribute_stamina_description"},
    {STAMINA_BUFF, "icnStamina", "attribute_stamina_buff_label", nullptr,
     "attribute_stamina_buff_description"},
    {CRITICAL_BUFF, "icnCritical", "attribute_critical_buff_label", nullptr,
     "attribute_critical_buff_description"},
    {LONG_CATCH, "icnLongCatch", "attribute_long_catch_label", nullptr, "attribute_long_catch_description"},
    {QUICK_CATCH, "icnQuickCatch", "attribute_quick_catch_label", nullptr,
     "attribute_quick_catch_description"},
    {SCORE_BUFF_BACKHAND, "icnScoreBuffBackhand", "attribute_score_buff_backhand_label", nullptr,
     "attribute_score_buff_backhand_description"},
    {SCORE_BUFF_FOREHAND, "icnScoreBuffForehand", "attribute_score_buff_forehand_label", nullptr,
     "attribute_score_buff_forehand_description"},
    {SCORE_BUFF_VOLLEY, "icnScoreBuffVolley", "attribute_score_buff_volley_label", nullptr,
     "attribute_score_buff_volley_description"},
    {SCORE_BUFF_SERVE, "icnScoreBuffServe", "attribute_score_buff_serve_label", nullptr,
     "attribute_score_buff_serve_description"},
    {POWER_BUFF_BACKHAND, "icnBackhand", "attribute_backhand_label", "attribute_stroke_power_label",
     "attribute_power_buff_description"},
    {POWER_BUFF_FOREHAND, "icnForehand", "attribute_forehand_label", "attribute_stroke_power_label",
     "attribute_power_buff_description"},
    {POWER_BUFF_VOLLEY, "icnVolley", "attribute_volley_label", "attribute_stroke_power_label",
     "attribute_power_buff_description"},
    {POWER_BUFF_SERVE, "icnServe", "attribute_serve_label", "attribute_stroke_power_label",
     "attribute_power_buff_description"},
    {ACCURACY_BUFF_BACKHAND, "icnBackhand", "attribute_backhand_label", "attribute_accuracy_label",
     "attribute_accuracy_buff_description"},
    {ACCURACY_BUFF_FOREHAND, "icnForehand", "attribute_forehand_label", "attribute_accuracy_label",
     "attribute_accuracy_buff_description"},
    {ACCURACY_BUFF_VOLLEY, "icnVolley", "attribute_volley_label", "attribute_accuracy_label",
     "attribute_accuracy_buff_description"},
    {ACCURACY_BUFF_SERVE, "icnServe", "attribute_serve_label", "attribute_accuracy_label",
     "attribute_accuracy_buff_description"},
    {SPEED_BUFF_AGILITY, "icnSpeed", "attribute_agility_label", "attribute_speed_label",
     "attribute_buff_speed_description"},
    {MOVE_SPEED_BUFF, "icnSpeed", "attribute_agility_label", "attribute_speed_label",
     "attribute_buff_speed_description"},
    {CONSUMPTION_BUFF_STAMINA, "icnStamina", "attribute_all_strokes_label", "attribute_consumption_label",
     "attribute_buff_stamina_description"},
    {POWER_BUFF_ALL_STROKES, "icnPower", "attribute_all_strokes_label", "attribute_stroke_power_label",
     "attribute_power_buff_description"},
    {MAX_POWER_BUFF_ALL_STROKES, "icnPower", "attribute_all_strokes_label", "attribute_stroke_power_label",
     "attribute_power_buff_description"},
    {ACCURACY_BUFF_ALL_STROKES, "icnAccuracy", "attribute_all_strokes_label", "attribute_accuracy_label",
     "attribute_accuracy_buff_description"},
    {MAX_ACCURACY_BUFF_ALL_STROKES, "icnAccuracy", "attribute_all_strokes_label", "attribute_accuracy_label",
     "attribute_accuracy_buff_description"},
    {CRITICAL_GUARANTEED, "icnCritical", "attribute_critical_buff_label", "attribute_critical_buff_sublabel",
     "attribute_critical_guaranteed_description"},
    {STROKES_TO_MAX, "icnAccuracy", "attribute_strokes_label", "attribute_strokes_to_max_sublabel",
     "attribute_strokes_to_max_description"},
    {CHANCE_ACTIVATE, "", "signature_moves_activation", "attribute_chance_activate_sublabel", ""},
    {STACK_LOSS_PER_RALLY, nullptr, "", "", ""},
    {OPPONENT_STAMINA_CONSUMPTION, "", "", "", ""},
    {STROKE_COUNT_TO_ACTIVATE, "", "", "", ""},
    {STROKE_COUNT_ACTIVE, "", "", "", ""},
    {RALLIES_COUNT_ACTIVE, "", "", "", ""},
    {OUTER_LINE_VALUE, "", "", "", ""},
    {INNER_LINE_VALUE, "", "", "", ""},
    {STROKE_COUNT_TO_DEACTIVATE, "", "", "", ""},
};

// Returns one of the type's texts. If it is missing, logs `complaint` and returns "".
std::string_view Find(AttributeIdentifierType type, const char* AttributeTexts::*text,
                      std::string_view complaint) {
  const auto found = std::ranges::find(kTexts, type, &AttributeTexts::type);
  if (found != std::end(kTexts) && found->*text) return found->*text;
  logging::Error(complaint, {core::Name(type)});
  return "";
}

LocalizedString TextOf(std::string_view key) {
  return key.empty() ? LocalizedString() : Localizer::Localize(key);
}

double Percent(float share) { return std::nearbyint(static_cast<double>(share * 100)); }

}  // namespace

const char* AttributeIdentifier::GetAttributeIconName() const {
  const std::string_view name =
      Find(_attributeType, &AttributeTexts::icon, "Missing Icon for: {attributeType}");
  return name.empty() ? "icnMissing" : name.data();
}

const theme::Tone& AttributeIdentifier::GetAttributeTone() const {
  using theme::Tone;
  switch (_attributeType) {
    case SPEED:
    case SPEED_BUFF_AGILITY:
    case MOVE_SPEED_BUFF:
    case LONG_CATCH: return Tone::Agility;
    case STAMINA:
    case STAMINA_BUFF:
    case CONSUMPTION_BUFF_STAMINA: return Tone::Stamina;
    case SERVE:
    case SCORE_BUFF_SERVE:
    case POWER_BUFF_SERVE:
    case ACCURACY_BUFF_SERVE: return Tone::Serve;
    case VOLLEY:
    case SCORE_BUFF_VOLLEY:
    case POWER_BUFF_VOLLEY:
    case ACCURACY_BUFF_VOLLEY: return Tone::Volley;
    case FOREHAND:
    case SCORE_BUFF_FOREHAND:
    case POWER_BUFF_FOREHAND:
    case ACCURACY_BUFF_FOREHAND: return Tone::Forehand;
    case BACKHAND:
    case SCORE_BUFF_BACKHAND:
    case POWER_BUFF_BACKHAND:
    case ACCURACY_BUFF_BACKHAND: return Tone::Backhand;
    default: return Tone::Orange;
  }
}

LocalizedString AttributeIdentifier::GetAttributeLabel() const {
  return TextOf(Find(_attributeType, &AttributeTexts::label, "Missing Label for: {attributeType}"));
}

std::optional<LocalizedString> AttributeIdentifier::GetSubAttributeLabel() const {
  const auto key =
      Find(_attributeType, &AttributeTexts::subLabel, "Missing sub attribute label for: {attributeType}");
  return key.empty() ? std::nullopt : std::optional(Localizer::Localize(key));
}

LocalizedString AttributeIdentifier::GetAttributeDescription() const {
  return TextOf(
      Find(_attributeType, &AttributeTexts::description, "Missing Description for: {attributeType}"));
}

LocalizedString AttributeIdentifier::GetAttributeDescriptionWithValues(float value, float chance) const {
  const auto text = [](const char* key, double number) { return Localizer::Localize(key, {number}); };
  // Rounds to a whole number. Factors below 2 keep one decimal, or all weak strings would look the same.
  const double times = static_cast<double>(1 / value);
  const double counter = times < 2 ? std::nearbyint(times * 10) / 10 : std::nearbyint(times);
  switch (_attributeType) {
    case STAMINA_BUFF: return text("attribute_stamina_buff_description_value", Percent(value - 1));
    case CRITICAL_BUFF:
      return Localizer::Localize("attribute_critical_buff_description_value",
                                 {Percent(value - 1), static_cast<double>(chance * 100)});
    case LONG_CATCH: return text("attribute_long_catch_description_value", Percent(value - 1));
    case QUICK_CATCH: return text("attribute_quick_catch_description_value", Percent(1 - value));
    case SCORE_BUFF_BACKHAND: return text("attribute_score_buff_backhand_description_value", counter);
    case SCORE_BUFF_FOREHAND: return text("attribute_score_buff_forehand_description_value", counter);
    case SCORE_BUFF_VOLLEY: return text("attribute_score_buff_volley_description_value", counter);
    case SCORE_BUFF_SERVE: return text("attribute_score_buff_serve_description_value", counter);
    default: return GetAttributeDescription();
  }
}

std::array<CharacterFixedAttributeData, 2> CharacterFixedAttributeData::Parse(
    const metagame::ConstantPhysicsItemInfo& body) {
  constexpr float tallest = 2.3f, furthest = 1.5f;  // metres
  return {{{ToUpper(Localizer::Localize("attribute_height_label")), body.Height, tallest},
           {ToUpper(Localizer::Localize("attribute_reachlabel")), body.Reach, furthest}}};
}

ItemAttributeData::ItemAttributeData(Config config, AttributeIdentifierType identifierType, float startValue,
                                     float maxValue, bool relevant)
    : Identifier(identifierType),
      Name(Identifier.GetAttributeLabel()),
      Description(Identifier.GetAttributeDescription()),
      _config(std::move(config)),
      _startValue(startValue),
      _maxValue(maxValue),
      _relevantToDisplay(relevant) {}

std::shared_ptr<Sprite> ItemAttributeData::GetAttributeSprite() const {
  return Sprites::Find(Identifier.GetAttributeIconName());
}

float ItemAttributeData::GetStartValueNormalizedBySlowdownFactor(float slowdownFactor) const {
  return _config->GetAttributeValueNormalizedBySlowdownFactor(_startValue, slowdownFactor);
}

}  // namespace ui
