/*
 * Holds pages that play one animation each with made-up content, so that it can be watched without
 * playing the game. The shared base lays out a stage and a button, and calls the derived Play when
 * the page is presented and when the button is pressed. The derived classes fill the stage in
 * their constructors and use a flag to ignore a start while an animation is running.
 */
#include "devtools/screens/animation_previews.h"

#include "devtools/menu/option.h"
#include "engine/core/delay.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/gacha/roulette_row.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/screens/tower/cards.h"

namespace devtools {

namespace theme = ui::theme;

namespace {

// Serves as the height of the button's area and as the stage's inset, so that the two don't
// overlap.
constexpr float kActionRoom = 200;

// A page that plays an animation, above a button that starts it.
class AnimationPreview : public ui::ScreenViewController<ui::ScreenView> {
 protected:
  // Creates the stage before a derived constructor runs, as those constructors place their content
  // on it. Play is virtual and is merely captured here, not called, because the derived object
  // doesn't exist yet.
  AnimationPreview(const char* name, const char* title, const char* action)
      : ScreenViewController(ui::ScreenView::Create(name)) {
    TView().SetTitle(ui::LocalizedString(title));
    ui::RectTransform& foot = ui::RectTransform::Create("Foot", &TView().Content());
    foot.SetAnchors({0, 0}, {1, 0});
    foot.SetOffsets({0, 0}, {0, kActionRoom});
    Action(action, {}, [this] { Play().Forget(); }).show(foot);
    _stage = &ui::RectTransform::Create("Stage", &TView().Content());
    _stage->Fill(0, kActionRoom, 0, 0);
  }

  ui::RectTransform& Stage() const { return *_stage; }
  void Present() override { Play().Forget(); }
  // Nothing waits for the returned task, and the button stays usable while it runs. An
  // implementation must therefore cope with being called again before it has finished.
  virtual core::Task<> Play() = 0;

 private:
  core::Ref<ui::RectTransform> _stage;
};

class RouletteSpins final : public AnimationPreview {
 public:
  explicit RouletteSpins(const ui::Services& services)
      : AnimationPreview("RouletteSpinsView", "Roulette", "Spin") {
    using Row = ui::GachaRouletteRowNoveltyPresenter;
    using enum metagame::GachaPrizeType;
    const float apart = Row::Size.y + 40;
    ui::RectTransform& body = ui::FittedBody::Create(Stage(), {Row::Size.x + 80, ui::kRouletteRows * apart});
    for (int32_t tier = 1; tier <= ui::kRouletteRows; ++tier) {
      ui::RouletteRowContent novelty{.PromotionCardPercentage = 30};
      // Gives eight prizes per row, four amounts in two currencies. The amount grows with the tier
      // but the code doesn't: in tier 3 the entry for 20 has an amount of 60 and a code that ends
      // in 20.
      for (const int32_t amount : {1, 5, 20, 100})
        for (const auto kind : {SoftCurrency, HardCurrency})
          novelty.Prizes.push_back({.PrizeCode = std::string(core::Name(kind)) + std::to_string(amount),
                                    .Tier = tier,
                                    .PrizeType = kind,
                                    .Amount = amount * tier});
      // Tier 2 sits in the middle, with tiers 1 and 3 one step to either side. The offset centres
      // exactly three rows, so it has to change if kRouletteRows does.
      Row& row = theme::Place(Row::Create(body, tier), {0, apart * float(tier - 2)}, Row::Size);
      row.SetupCards(services, std::make_shared<ui::GachaRouletteRowPrizeCustomizer>(std::move(novelty)));
      _rows.emplace_back(&row);
    }
  }

 private:
  core::Task<> Play() override {
    constexpr float seconds = 2, apart = 0.3f;
    // Sets the flag and reads its old value in one step, so a second press during a spin ends
    // here.
    if (std::exchange(_isSpinning, true)) co_return;
    for (const auto& row : _rows) {
      row->OpenDoors(0.3f);
      row->Spin(seconds, 1);
      co_await core::Delay(apart);
    }
    // The rows start 0.3 seconds apart. With three rows the last starts at 0.6 and is due to stop
    // at 2.6, while this wait ends at 2.9, so a new spin can't begin before then.
    co_await core::Delay(seconds);
    _isSpinning = false;
  }

  std::vector<core::Ref<ui::GachaRouletteRowNoveltyPresenter>> _rows;
  bool _isSpinning = false;
};

class TowerCards final : public AnimationPreview {
 public:
  explicit TowerCards(const ui::Services& services)
      : AnimationPreview("TowerCardsView", "Tower's cards", "Deal"),
        _services(services),
        _look(ui::TowerOfFortuneAssetsFactory(services->AssetBundleLibrary)
                  .LoadFloorLook(metagame::TowerOfFortuneFloorKind::Normal)),
        _cards(&ui::TowerOfFortuneCardsView::Create(
            ui::FittedBody::Create(Stage(), ui::TowerOfFortuneCardsView::Size))) {
    _cards->CardClicked.Add<&TowerCards::OnCard>(this);
  }

 private:
  core::Vector3 Foot() const {  // where the cards come from and go to
    // Takes the middle of the stage's lower edge in world coordinates: a stage at x 100 with a
    // width of 400 gives 300. It is measured at each call, so it follows changes to the layout.
    const core::Rect room = Stage().WorldRect();
    return {room.x + room.width / 2, room.y, 0};
  }
  core::Task<> Play() override {
    // Dealing and picking share this flag, so neither can start while the other is moving the
    // cards.
    if (std::exchange(_isBusy, true)) co_return;
    const core::Task<> dealing =
        _cards->PlayCardDistribution(_look, Foot(), ui::TowerOfFortuneCardsView::Cards, 1);
    co_await dealing;
    // Cards become clickable only after the deal has ended.
    _cards->ToggleCardInteractions(true);
    _isBusy = false;
  }
  void OnCard(int card) { PickAndPutAway(card).Forget(); }
  core::Task<> PickAndPutAway(int card) {
    // The first reward is the one revealed on the clicked card, whichever card that is.
    const std::array<metagame::TowerOfFortuneReward, ui::TowerOfFortuneCardsView::Cards> rewards{
        {{.Id = "softCurrency", .Amount = 80},
         {.Id = "hardCurrency", .Amount = 5},
         {.Id = "softCurrency", .Amount = 200},
         {.Id = std::string(metagame::TowerOfFortuneReward::kBomb)}}};
    if (std::exchange(_isBusy, true)) co_return;
    // Nothing here turns the interactions on again: after a pick, the cards have to be dealt anew.
    _cards->ToggleCardInteractions(false);
    const core::Task<> picking = _cards->SelectCard(card);
    co_await picking;
    // The rewards are set up after the selection has ended and before the reveal starts.
    _cards->SetupRewards(_services, card, rewards);
    const core::Task<> opening = _cards->RevealReward(_services, card, rewards.front(), 1);
    co_await opening;
    const core::Task<> leaving = _cards->CardToLootbox(card, Foot(), 1);
    co_await leaving;
    _isBusy = false;
  }

  const ui::Services _services;
  const ui::TowerOfFortuneFloorLook _look;
  const core::Ref<ui::TowerOfFortuneCardsView> _cards;
  bool _isBusy = false;
};

}  // namespace

ui::ViewController::Pointer CreateRouletteSpins(const ui::Services& services) {
  return core::Make<RouletteSpins>(services);
}
ui::ViewController::Pointer CreateTowerCards(const ui::Services& services) {
  return core::Make<TowerCards>(services);
}

}  // namespace devtools
