/*
 * Shows a league's prizes on three levels: a row for one place, a recycling list for one round,
 * and a strip of pages with one list per round. Setup passes league and assets down from the strip
 * to the rows, while clicks travel up through CellClicked and RewardSelected. Numbers appear at
 * once, pictures when their promises deliver. Because the list reuses its rows, a row's Setup
 * first drops pending loads and old items.
 */
#include "ui/screens/tournament/prize_list.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/list_area.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/paginator.h"
#include "ui/kit/vertical_scroll_rect_fade.h"

namespace ui {

using metagame::ItemRarity;
using metagame::TournamentReward;
using metagame::TournamentRoundType;
using theme::Tone;

assets::BagAssetsRepository::Bag FindPrizeBag(const Services& services, const TournamentAssets* look,
                                              std::string_view leagueType, const TournamentReward& reward) {
  // Without a look, an empty span is passed, so the repository chooses from rank, league and bag
  // type alone.
  const std::span<const assets::TournamentBagAssets> own =
      look ? std::span(look->CustomBagAssets) : std::span<const assets::TournamentBagAssets>();
  return services->BagAssets->GetTournamentBagAssets(reward.Rank, leagueType, own, reward.BagType);
}

// A place

TournamentPrizeViewCell& TournamentPrizeViewCell::Create(theme::Parent parent) {
  Image& ground = theme::CreatePanel(parent, {997, Height}, theme::Row);
  ground.GetObject().name = "TournamentPrizeViewCell";
  ground.GetRect().SetHints({.preferred = {-1, Height}, .flexible = {1, -1}});
  auto& cell = ground.GetObject().Add<TournamentPrizeViewCell>();
  ground.GetObject().Add<AnimatedButton>().Clicked.Add<&TournamentPrizeViewCell::OnClick>(&cell);

  Image& place = theme::Pin(theme::CreatePanel(ground, {}, {}), {0, 0.5f}, {60, 0}, {92, 92});
  place.takesTouches = false;
  // An empty caption, which Setup later finds through CaptionOf to write the rank.
  theme::CreateText(place, "").GetRect().Fill(6, 0, 6, 0);
  cell._ground = &ground;
  cell._placeBackground = &place;
  cell._bagImage = &theme::Pin(theme::CreateIcon(ground, "bag"), {0, 0.5f}, {176, 0}, {108, 108});
  cell._items = &RectTransform::Create("Items", &ground.GetTransform());
  // Keeps the items clear of the place and bag on the left and of the arrow on the right.
  cell._items->Fill(252, 0, 76, 0);
  cell._items->GetObject().Add<Row>(StackStyle{.spacing = 28, .align = 0});
  theme::Pin(theme::CreateIcon(ground, "next"), {1, 0.5f}, {-44, 0}, {52, 52}).color = theme::SoftInk;
  return cell;
}

void TournamentPrizeViewCell::Setup(const Services& services, const metagame::TournamentLeague& league,
                                    const TournamentReward& reward, const TournamentAssetsPromise& assets) {
  static constexpr std::array best{&Tone::Gold, &Tone::Silver, &Tone::Bronze};
  const int32_t rank = reward.Rank;
  // Ranks 1 to 3 map to indices 0 to 2, so rank 2 is silver. Any other rank is blue, and the lower
  // bound keeps a rank of 0 from indexing before the array.
  const Tone& tone = rank >= 1 && rank <= int32_t(best.size()) ? *best[size_t(rank - 1)] : Tone::Blue;
  _placeBackground->surface = Surface(tone.Fill(), 20);
  theme::Dress(theme::CaptionOf(*_placeBackground), theme::Caption(tone, 52));
  theme::CaptionOf(*_placeBackground).SetText(std::to_string(rank));

  _loading.clear();  // cancels loading for the prize shown before
  _loadingBag = {};
  // Stored before the callback is added, since the callback reads `_reward` and may run at once.
  // It runs later with the copy, when the parameter may be gone.
  _reward = reward;
  // Two steps of loading: the look decides which bag is shown, and only then is the bag's picture
  // requested. A look that is null still gives a bag, but no colour.
  _loading.push_back(assets->ApplyToCallback([services, this, type = league.Type](const auto& look) {
    if (const auto picture =
            services->BagAssets->GetSmallBagSpritePromise(FindPrizeBag(services, look.get(), type, _reward)))
      _loadingBag = picture->ApplyToCallback([this](const auto& loaded) { _bagImage->sprite = loaded; });
    if (look && look->RewardCellBgColor) _ground->surface.fill = *look->RewardCellBgColor;
  }));

  // Comes after `_loading.clear()`, because pending sprite callbacks hold references to icons
  // inside these items.
  for (core::Transform& item : _items->Children()) item.GetObject().DestroyNow();
  AddItem("gem", reward.HardCurrency);
  AddItem("coin", reward.SoftCurrency);
  AddItem("card", reward.TotalItems());
  const int32_t unique = reward.GetItemAmount(ItemRarity::UNIQUE),
                epic = reward.GetItemAmount(ItemRarity::EPIC);
  AddItem("unique_card", unique);
  AddItem("epic_card", epic);
  // Rare cards are listed only if unique and epic ones don't both appear. With 1 unique, 2 epic
  // and 5 rare cards the rare ones are left out, though TotalItems is still shown; with no unique
  // card the 5 are listed.
  AddItem("rare_card", unique > 0 && epic > 0 ? 0 : reward.GetItemAmount(ItemRarity::RARE));
  for (const auto& [id, amount] : reward.FixedItems) AddItem(services->ItemAssets->GetItemSprite(id), amount);
  for (const auto& [kind, amount] : reward.Tickets)
    AddItem(services->ItemAssets->GetTicketSprite(kind, amount), amount);
  const std::string titleKey = services->Caches->PlayerTitlesCache->GetTitleLocalization(reward.PlayerTitle);
  // No title key means that there is no title to show, so the pill is left out.
  if (!titleKey.empty()) {
    Image& title = theme::CreatePill(*_items, "", Tone::Violet);
    title.GetObject().name = "Title";
    title.GetRect().SetSize({330, 64});
    Localizer::ApplyLocalization(&theme::CaptionOf(title), "tournaments_title_prize",
                                 {Localizer::Localize(titleKey)});
  }
}

// Returns the icon still without a sprite, so that both AddItem versions can fill it, one at once
// and the other after loading.
Image& TournamentPrizeViewCell::AddAmount(int32_t amount) {
  RectTransform& item = RectTransform::Create("Item", _items.Get());
  item.GetObject().Add<Row>(StackStyle{.spacing = 12, .align = 0});
  Image& icon = theme::CreateIcon(item, "", 64);
  theme::CreateText(item, MetagameUtil::FormatBigNumber(amount, 1), theme::Strong(theme::Ink, 46));
  return icon;
}

void TournamentPrizeViewCell::AddItem(std::string_view icon, int32_t amount) {
  // An amount of zero or less adds nothing, which lets Setup call this for every kind of prize
  // without checking.
  if (amount > 0) AddAmount(amount).sprite = Sprites::Find(icon);
}

void TournamentPrizeViewCell::AddItem(const assets::SpritePromise& sprite, int32_t amount) {
  if (amount <= 0) return;
  Image& icon = AddAmount(amount);
  // The amount is shown even without a sprite promise. The connection goes into `_loading`, so the
  // next Setup cuts it before the icon is destroyed.
  if (sprite)
    _loading.push_back(sprite->ApplyToCallback([&icon](const auto& loaded) { icon.sprite = loaded; }));
}

// A round

TournamentPrizeScrollView& TournamentPrizeScrollView::Create(theme::Parent parent) {
  RectTransform& whole = RectTransform::Create("TournamentPrizeScrollView", &parent.transform);
  whole.Fill();
  auto& view = whole.GetObject().Add<TournamentPrizeScrollView>();
  view._list = &CreateList(whole, 16);
  view._cell = &CreateListCell(*view._list, "PrizeCell");
  VerticalScrollRectFade::Create(*view._list, theme::Rgb(0x0E337F));
  // From here on the list asks this view for its number of rows and their content.
  view._list->SetDelegate(&view);
  return view;
}

void TournamentPrizeScrollView::Setup(const Services& services, const metagame::TournamentLeague& league,
                                      TournamentRoundType round, TournamentAssetsPromise assets) {
  _services = services;
  _league = league;
  _round = round;
  _assets = std::move(assets);
  // Comes last, because the reload reads the league, round and assets stored above.
  _list->Reload();
}

int TournamentPrizeScrollView::GetNumberOfCells(RecyclingList&) {
  // Before Setup there is no league and the list is empty. Afterwards it has one row for each rank
  // up to the highest; a negative maximum counts as 0.
  return _league ? std::max(_league->GetMaxRank(_round), 0) : 0;
}

ListCell* TournamentPrizeScrollView::GetCellView(RecyclingList& list, int row, int) {
  ListCell& cell = list.Take(*_cell);
  // A cell without children has not been used yet. This is read before WidgetOn puts the prize row
  // on it.
  const bool isNew = cell.GetTransform().Children().Count() == 0;
  auto& prize = WidgetOn<TournamentPrizeViewCell>(cell);
  if (isNew) {
    theme::RectOf(prize).Fill();
    // Connected only for a new cell. Doing it on each reuse would raise CellClicked several times
    // for one touch.
    prize.Clicked.Add<&TournamentPrizeScrollView::CellClicked>(this);
  }
  // Rows count from 0 and ranks from 1, so row 0 shows the reward for rank 1.
  prize.Setup(_services, *_league, _league->GetReward(row + 1, _round), _assets);
  return &cell;
}

// All rounds

std::string_view TournamentRewardPaginatorScroller::GetRewardLabelByRound(TournamentRoundType round) {
  // Every round other than these two goes by the name of the final.
  const bool isBefore =
      round == TournamentRoundType::Qualification || round == TournamentRoundType::Intermediate;
  return metagame::TournamentRoundExtensions::GetRoundName(isBefore ? round : TournamentRoundType::Final);
}

TournamentRewardPaginatorScroller& TournamentRewardPaginatorScroller::Create(theme::Parent parent) {
  RectTransform& whole = RectTransform::Create("TournamentRewardPaginatorScroller", &parent.transform);
  whole.Fill();
  auto& pages = whole.GetObject().Add<TournamentRewardPaginatorScroller>();
  pages._view = &RectTransform::Create("Pages", &whole);
  pages._view->GetObject().Add<TouchArea>();
  // Clips the strip, whose pages lie side by side beyond the visible area.
  pages._view->GetObject().Add<RectMask>();
  pages._strip = &RectTransform::Create("Strip", pages._view.Get());
  pages._strip->Fill();
  pages._paginator = &Paginator::Create(whole, pages._view->GetObject());
  theme::Pin(*pages._paginator, {0.5f, 0}, {0, 24}, {600, 40});
  pages._paginator->Moved.Add<&TournamentRewardPaginatorScroller::ChangeRewardsRound>(&pages);
  return pages;
}

void TournamentRewardPaginatorScroller::Setup(const Services& services,
                                              const metagame::TournamentLeague& league,
                                              TournamentAssetsPromise assets) {
  for (core::Transform& page : _strip->Children()) page.GetObject().DestroyNow();
  // Stops a page change that is still running, which would otherwise go on moving the strip after
  // the reset below.
  core::Tween::KillAll(*_strip);
  _strip->SetOffset({});
  _rounds = league.GetRounds();
  for (size_t i = 0; i < _rounds.size(); ++i) {
    RectTransform& page = RectTransform::Create(std::string(core::Name(_rounds[i])), _strip.Get());
    // Anchors beyond 1 place each page a full width further right. Page 0 spans 0 to 1 and page 2
    // spans 2 to 3, so the strip has to move left by two widths to show page 2.
    page.SetAnchors({float(i), 0}, {float(i + 1), 1});
    page.SetOffsets({}, {});
    auto& prizes = TournamentPrizeScrollView::Create(page);
    prizes.CellClicked.Add<&TournamentRewardPaginatorScroller::RewardSelected>(this);
    prizes.Setup(services, league, _rounds[i], assets);
  }
  // With several rounds, 52 at the bottom are kept free for the paginator. A single round uses the
  // full height.
  _view->Fill(0, _rounds.size() > 1 ? 52.f : 0, 0, 0);
  _paginator->Setup(int(_rounds.size()), /*isCircular=*/false);
  // Raised during Setup, so listeners have to be connected before it to hear of the first round.
  // With no rounds it isn't raised.
  if (!_rounds.empty()) RoundShown(_rounds.front());
}

void TournamentRewardPaginatorScroller::ChangeRewardsRound(int page) {
  constexpr float seconds = 0.75f;
  RectTransform& strip = *_strip;
  core::Tween::KillAll(strip);
  // Swiping is off while the strip moves and comes back in OnEnd, so a new swipe can't start
  // halfway.
  _paginator->ToggleSwipePagination(false);
  core::TweenTo<core::Vector2>(
      strip, [&strip] { return strip.Offset(); }, [&strip](core::Vector2 at) { strip.SetOffset(at); },
      {-float(page) * _view->Size().x, 0}, seconds)
      .Eased(core::Ease::OutCubic)
      .OnEnd([paginator = _paginator] {
        // The paginator may have been destroyed before the animation ends, hence the check.
        if (paginator) paginator->ToggleSwipePagination(true);
      });
  // Raised as the animation starts, not when it ends, so labels change along with the movement.
  // `at` throws if the page is outside the rounds given to Setup.
  RoundShown(_rounds.at(size_t(page)));
}

}  // namespace ui
