/*
 * Puts three buttons on a menu page that act on whatever skill icons the scene holds when they are
 * pressed. Both ways of turning icons on first send them through the ready state.
 */
#include "devtools/aids/champion_skill_tester.h"

#include "devtools/menu/option.h"
#include "engine/core/scene.h"
#include "presentation/hud/skills/skill_icon.h"

namespace devtools {

using presentation::SkillIcon;

ChampionSkillTester::ChampionSkillTester()
    : _page(Add({"Champion skills",
                 {Action("On", {"Icons"}, FireOn), Action("Ready", {"Icons"}, FireReady),
                  Action("Eight different skills", {"Icons"}, FireOnMulti)}})) {}

void ChampionSkillTester::FireReady() {
  for (SkillIcon* icon : core::Scene::FindAll<SkillIcon>()) icon->Show(SkillIcon::State::Ready);
}

void ChampionSkillTester::FireOn() {
  FireReady();  // so that icons that are already on turn on again
  for (SkillIcon* icon : core::Scene::FindAll<SkillIcon>()) icon->TurnOn();
}

void ChampionSkillTester::FireOnMulti() {
  constexpr std::array signs{"forehand", "serve",   "backhand", "volley",
                             "stamina",  "agility", "power",    "accuracy"};
  FireReady();
  const auto icons = core::Scene::FindAll<SkillIcon>();
  // Stops at the shorter of the two lists: with three icons only the first three signs are used,
  // and with ten icons the last two stay ready.
  for (size_t i = 0; i < std::min(icons.size(), signs.size()); ++i) icons[i]->TurnOn(0, signs[i]);
}

}  // namespace devtools
