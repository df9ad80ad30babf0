/*
 * Chooses between a tournament's own popup and the usual one by looking up a name. For each kind
 * of popup there is a small constant table of names and functions, and FindPopup() serves them
 * all. The public functions differ in what they do when no row matches: go on without asking, ask
 * a plain question, or show the general rules.
 */
#include "ui/screens/tournament/custom_popups.h"

#include "ui/kit/popup/yes_no_popup.h"
#include "ui/screens/freekick/football_rules.h"
#include "ui/screens/tournament/rules.h"
#include "ui/screens/tournament/sign_up_confirmation.h"
#include "ui/screens/tournament/team_cup.h"

namespace ui {

namespace {

template <class Make>
struct CustomPopup {
  std::string_view name;
  Make make;
};
// `Make` has to be a pointer to a function, because null stands for a name without a row. Callers
// must test the result before they call it.
template <class Make, size_t N>
Make FindPopup(const CustomPopup<Make> (&popups)[N], std::string_view name) {
  const auto* const found = std::ranges::find(popups, name, &CustomPopup<Make>::name);
  return found == std::end(popups) ? nullptr : found->make;
}

using Register = core::Task<TournamentRegistration> (*)(core::Ref<ViewController> over, Services services);
constexpr CustomPopup<Register> kRegister[] = {{"team", AskForTeam}};

using Confirm = core::Task<bool> (*)(core::Ref<ViewController> over, Services services,
                                     GenericPopupStyle question);
constexpr CustomPopup<Confirm> kConfirm[] = {{"conditions", AskToAcceptConditions}};

using Rules = ViewController::Pointer (*)(const Services& services, const metagame::Tournament& tournament);
constexpr CustomPopup<Rules> kRules[] = {{"teamCup", CreateTeamCupRulesViewController}};

}  // namespace

core::Task<TournamentRegistration> AskForRegistration(core::Ref<ViewController> over, Services services,
                                                      std::string_view registerPopup) {
  const Register ask = FindPopup(kRegister, registerPopup);
  return ask ? ask(over, services)
             : core::Task<TournamentRegistration>::Completed(metagame::PlayerTournamentMetadata());
}

core::Task<bool> AskToConfirmSignUp(core::Ref<ViewController> over, Services services,
                                    std::string_view registerConfirmationPopup, GenericPopupStyle question) {
  const Confirm ask = FindPopup(kConfirm, registerConfirmationPopup);
  // Only one branch runs, so the question is moved once.
  return ask ? ask(over, services, std::move(question)) : AskYesOrNo(*over, std::move(question));
}

ViewController::Pointer CreateTournamentRulesViewController(const Services& services,
                                                            std::string_view customRulesPopup,
                                                            const metagame::Tournament& tournament) {
  // Comes before the lookup, so football tournaments get their own rules whatever popup they name.
  if (tournament.IsFootballTournament())
    return CreateFootballTournamentRulesViewController(services, tournament);
  if (const Rules make = FindPopup(kRules, customRulesPopup)) return make(services, tournament);
  return core::Make<TournamentRulesViewController>(services, tournament);
}

}  // namespace ui
