/*
 * Keeps a row of skill icons, made on demand, and switches their states. SetupSkillBuffs or
 * SetupInactiveSkillBuffs has to create an icon before activating or resetting it has an effect; a
 * skill without one is skipped, and the queries answer false for it. The random buff has its own
 * icon outside the map and follows the same order, with SetupRandomBuff first.
 */
#include "presentation/hud/skills/character_skills_hud_view.h"

#include "engine/core/log.h"
#include "engine/ui/layout.h"

namespace presentation {

using match::AttributeIdentifierType;

namespace {

// By CharacterSkillsHUDType
constexpr std::array<std::string_view, 13> kSprites{"agility",          "serve",
                                                    "forehand",         "lucky",
                                                    "topspin",          "backspin",
                                                    "critical",         "serve_counter",
                                                    "forehand_counter", "backhand_counter",
                                                    "freeze",           "long_catch",
                                                    "quick_catch"};

// An empty result means that the type has no picture, which is how ActivateRandomBuff recognises
// types it can't show. SPEED shares the picture of agility.
std::string_view RandomBuffSprite(AttributeIdentifierType type) {
  switch (type) {
    using enum AttributeIdentifierType;
    case SERVE: return "serve";
    case POWER_BUFF_SERVE: return "power";
    case ACCURACY_BUFF_SERVE: return "accuracy";
    case FOREHAND: return "forehand";
    case BACKHAND: return "backhand";
    case VOLLEY: return "volley";
    case STAMINA: return "stamina";
    case SPEED: return "agility";
    default: return "";
  }
}

}  // namespace

GameplayCharacterSkillsHUDView& GameplayCharacterSkillsHUDView::Create(core::Transform& parent,
                                                                       bool fromRight) {
  auto& row = ui::RectTransform::Create("characterSkills", &parent);
  row.SetSize({300, SkillIcon::Size});
  row.FitContent(true, false);
  row.GetObject().Add<ui::Row>(ui::StackStyle{.spacing = 10, .reversed = fromRight});
  return row.GetObject().Add<GameplayCharacterSkillsHUDView>();
}

SkillIcon* GameplayCharacterSkillsHUDView::Find(CharacterSkillsHUDType type) const {
  const auto found = _skillBuffs.find(type);
  return found == _skillBuffs.end() ? nullptr : found->second.Get();
}

// Can be called again: an icon that exists is set to Ready instead of being made twice. A new enum
// value needs an entry in kSprites at its own index, as at() throws beyond the last one.
void GameplayCharacterSkillsHUDView::SetupSkillBuffs(Types types) {
  for (const CharacterSkillsHUDType type : types) {
    if (SkillIcon* icon = Find(type))
      icon->Show(SkillIcon::State::Ready);
    else
      _skillBuffs[type] =
          &SkillIcon::Create(GetTransform(), std::string(core::Name(type)), kSprites.at(size_t(type)));
  }
}

void GameplayCharacterSkillsHUDView::SetupInactiveSkillBuffs(Types types) {
  SetupSkillBuffs(types);
  // SetupSkillBuffs has just made sure that an icon exists for each of these types, so the result
  // of Find needs no null check.
  for (const CharacterSkillsHUDType type : types) Find(type)->Show(SkillIcon::State::Inactive);
}

bool GameplayCharacterSkillsHUDView::IsSkillBuffInactive(CharacterSkillsHUDType type) const {
  const SkillIcon* icon = Find(type);
  return icon && icon->Shown() == SkillIcon::State::Inactive;
}
bool GameplayCharacterSkillsHUDView::IsSkillBuffActive(CharacterSkillsHUDType type) const {
  const SkillIcon* icon = Find(type);
  return icon && icon->IsActiveOrPending();
}

void GameplayCharacterSkillsHUDView::ActivateSkillBuff(float delay, Types types) {
  for (const CharacterSkillsHUDType type : types)
    if (SkillIcon* icon = Find(type)) icon->TurnOn(delay);
}
void GameplayCharacterSkillsHUDView::ResetSkillBuff(Types types) {
  for (const CharacterSkillsHUDType type : types)
    if (SkillIcon* icon = Find(type)) icon->Show(SkillIcon::State::Ready);
}

void GameplayCharacterSkillsHUDView::SetupRandomBuff() {
  // A second call keeps the icon that is already there.
  if (!_randomBuff) _randomBuff = &SkillIcon::Create(GetTransform(), "RandomBuff", "question");
}

// For SERVE, the icon turns on with the "serve" picture and a delay of RandomBuffDelay. NONE is
// ignored without a message, and so is a known type before SetupRandomBuff; any other type without
// a picture is logged as an error.
void GameplayCharacterSkillsHUDView::ActivateRandomBuff(AttributeIdentifierType type) {
  const std::string_view sprite = RandomBuffSprite(type);
  if (!sprite.empty() && _randomBuff) return _randomBuff->TurnOn(RandomBuffDelay, sprite);
  if (sprite.empty() && type != AttributeIdentifierType::NONE)
    logging::Error("No random buff trigger found for attribute type: {0}", {core::Name(type)});
}

void GameplayCharacterSkillsHUDView::ResetRandomBuff() {
  if (_randomBuff) _randomBuff->Show(SkillIcon::State::Ready);
}

}  // namespace presentation
