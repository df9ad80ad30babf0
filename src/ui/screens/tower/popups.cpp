/*
 * Builds the popups that ask for a decision during a run: after a bomb, on leaving and at the top.
 * Each view keeps a private event per button, and Choose turns these into the one public Chosen
 * event that carries a TowerOfFortuneChoice. The views only report; they neither charge the player
 * nor change the provider. The popups for leaving and for the top read the provider once, on
 * creation, so they don't follow later changes. A guide popup with three pages of rules is made
 * here too.
 */
#include "ui/screens/tower/popups.h"

#include "engine/core/format.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/guide_popup.h"
#include "ui/screens/tower/loot_box.h"
#include "ui/theme/widgets.h"

namespace ui {

using metagame::TowerOfFortuneFloor;
using metagame::TowerOfFortuneProvider;
using theme::ButtonStyle;
using Kind = metagame::TowerOfFortuneFloorKind;

// Hands the subscription to the view, since the function refers to that view and mustn't outlive
// it.
template <class View>
static void Choose(View& view, core::Event<>& clicked, TowerOfFortuneChoice choice) {
  view.Own(clicked.Add([&view, choice] { view.Chosen(choice); }));
}

static void AddPriceButton(PopupView& view, int32_t gems, core::Event<>& clicked) {
  AnimatedButton& button = view.AddButton("Continue", "", clicked, ButtonStyle::Green);
  Localizer::ApplyLocalization(&theme::CaptionOf(button), "tower_of_fortune_continue_for",
                               {core::FormatNumber(gems, "N0")});
}

static void AddPicture(PopupView& view, std::string_view icon, const theme::Tone& tone) {
  constexpr core::Vector2 size{873, 420};
  Image& stage = theme::CreateStage(view.Panel(), size, theme::CardSurface(tone));
  theme::Place(theme::CreateIcon(stage, "rays"), {}, {1000, 1000}).color = core::Color::White.WithAlpha(0.3f);
  theme::Place(theme::CreateIcon(stage, icon), {}, {330, 330});
}

// Shows the rewards still pending in the provider. The premium look changes only colours, so its
// order with the update doesn't matter.
static void AddLoot(PopupView& view, const Services& services, const TowerOfFortuneProvider& provider) {
  auto& loot = TowerOfFortuneLootBoxView::Create(view.Panel());
  if (provider.IsPremiumEntry()) loot.SetupPremiumLayout();
  loot.UpdateFromProvider(services, provider.GetPendingRewards());
}

// A bomb

TowerOfFortuneBombPopupView& TowerOfFortuneBombPopupView::Create(int32_t cost, bool canContinueWithAds) {
  auto& view = PopupView::Create<TowerOfFortuneBombPopupView>("TowerOfFortuneBombPopupView",
                                                              "tower_of_fortune_bomb_title");
  AddPicture(view, "bomb", theme::Tone::Red);
  view.AddText("tower_of_fortune_bomb_description");
  AddPriceButton(view, cost, view._continue);
  // Without a video on offer the button is left out. Its event is still linked below but then
  // never fires.
  if (canContinueWithAds)
    view.AddButton("ContinueWithAds", "tower_of_fortune_continue_video", view._continueWithAds,
                   ButtonStyle::Blue);
  view.AddButton("GiveUp", "tower_of_fortune_give_up", view._giveUp, ButtonStyle::Red);
  Choose(view, view._continue, TowerOfFortuneChoice::Continue);
  Choose(view, view._continueWithAds, TowerOfFortuneChoice::ContinueWithAds);
  Choose(view, view._giveUp, TowerOfFortuneChoice::GiveUp);
  return view;
}

// Leaving

LocalizedString GetLuckyLevelText(const TowerOfFortuneProvider& provider) {
  const TowerOfFortuneFloor floor = provider.GetCurrentFloor();
  // Tested before the kind of floor, so a last floor that is also a jackpot floor gets the text
  // about the top.
  if (floor.DisplayFloorNumber == provider.GetNumberOfFloors())
    return Localizer::Localize("tower_of_fortune_reached_final_floor", {floor.DisplayFloorNumber});
  if (floor.Kind != Kind::Normal) return Localizer::Localize("tower_of_fortune_you_are_in_jackpot_floor");
  const auto next = provider.GetNextFloorOfKind(std::array{Kind::Lucky, Kind::SuperLucky});
  // An empty text tells the caller to show no hint.
  if (!next) return {};
  // On floor 7 with the next lucky floor at 10, the text says 3.
  return Localizer::Localize("tower_of_fortune_next_bonus_in",
                             {next->DisplayFloorNumber - floor.DisplayFloorNumber});
}

TowerOfFortuneGiveUpPopupView& TowerOfFortuneGiveUpPopupView::Create(const Services& services,
                                                                     const TowerOfFortuneProvider& provider) {
  // The continue state means that a bomb has come up: the popup then speaks of giving up, and
  // going on has a price. Otherwise the player leaves of their own accord, and going on costs
  // nothing.
  const bool isLost = provider.IsOnContinueState(), hasLoot = !provider.GetPendingRewards().empty();
  auto& view = PopupView::Create<TowerOfFortuneGiveUpPopupView>(
      "TowerOfFortuneGiveUpPopupView",
      isLost ? "tower_of_fortune_give_up_title" : "tower_of_fortune_leave_title");
  view.AddText(isLost ? "lucky_can_machine_give_up_description"
                      : "lucky_can_machine_voluntary_give_up_description");
  AddLoot(view, services, provider);
  if (const LocalizedString hint = GetLuckyLevelText(provider); !hint.Text.empty())
    Localizer::ApplyLocalization(&view.AddText("", theme::Strong(theme::Ink, 42).Wrapped()), hint);
  if (isLost)
    AddPriceButton(view, provider.GetContinueCost().Amount, view._continue);
  else
    view.AddButton("Continue", "tower_of_fortune_keep_climbing", view._continue, ButtonStyle::Green);
  // Three captions for one choice: giving up after a bomb, collecting if there is loot, and plain
  // leaving if there is none.
  view.AddButton("GiveUp",
                 isLost    ? "tower_of_fortune_give_up"
                 : hasLoot ? "tower_of_fortune_collect_loot"
                           : "tower_of_fortune_leave",
                 view._giveUp, isLost ? ButtonStyle::Red : ButtonStyle::Blue);
  Choose(view, view._continue, TowerOfFortuneChoice::Continue);
  Choose(view, view._giveUp, TowerOfFortuneChoice::GiveUp);
  return view;
}

// The top

TowerOfFortuneFinalLevelReachedPopupView& TowerOfFortuneFinalLevelReachedPopupView::Create(
    const Services& services, const TowerOfFortuneProvider& provider) {
  auto& view = PopupView::Create<TowerOfFortuneFinalLevelReachedPopupView>(
      "TowerOfFortuneFinalLevelReachedPopupView", "tower_of_fortune_final_title");
  Localizer::ApplyLocalization(&view.AddText(""), "tower_of_fortune_reached_final_floor",
                               {provider.GetNumberOfFloors()});
  AddLoot(view, services, provider);
  view.AddButton("Collect", "tower_of_fortune_collect_loot", view._collect, ButtonStyle::Green);
  // Collecting reports GiveUp, as leaving with the loot does in the popup above, so a handler
  // can't tell the two apart by the choice alone.
  Choose(view, view._collect, TowerOfFortuneChoice::GiveUp);
  return view;
}

ViewController::Pointer CreateTowerOfFortuneInfoPopupViewController() {
  // Static, so that the pages outlive this call.
  static constexpr GuidePopupView::Page pages[] = {{"lesson_tower_1", "tower_of_fortune_info_cards"},
                                                   {"lesson_tower_2", "tower_of_fortune_info_bomb"},
                                                   {"lesson_tower_3", "tower_of_fortune_info_jackpots"}};
  return core::Make<GuidePopupViewController>(
      GuidePopupView::Create("TowerOfFortuneInfoPopupView", "feature_tower", pages));
}

}  // namespace ui
