/*
 * Shows players' titles as ribbons and their subscriber badges beside their names, with art that
 * partly comes from bundles. A ribbon is first drawn with built-in colours and sprites, so it is
 * complete at once; LoadArt may then replace parts of it, and works on the title shown last, so it
 * has to follow a setup. The badge takes the opposite way: it stays hidden until its visuals have
 * loaded. Since views are reused while loads run, late results are checked against what is shown
 * now, or their load is dropped.
 */
#include "ui/screens/common/player_title.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/fields.h"
#include "engine/core/scene_object.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tooltip_view.h"
#include "ui/screens/tournament/tournament_assets.h"

FIELDS(ui::PlayerTitleBorder, {"medal", &R::Medal}, {"colors", &R::Colors}, {"line", &R::Line})
FIELDS(ui::PlayerTitleAsset, {"TitleID", &R::TitleID}, {"SpriteName", &R::SpriteName})
FIELDS(ui::VipVisuals, {"tier", &R::Tier}, {"badgeIcon", &R::BadgeIcon, Optional}, {"badge", &R::Badge},
       {"portraitBorder", &R::PortraitBorder})

namespace ui {

using match::PlayerTitle;
using theme::Tone;

namespace {

// The size also limits which places Describe spells out, while TournamentBorderOf has its own list
// of three.
constexpr std::array kMetals{&Tone::Gold, &Tone::Silver, &Tone::Bronze};  // for places 1 to 3

// A background for titles, by name.
struct Ground {
  std::string_view Name;
  const Tone* Colour;
  const char* Pattern;
};
constexpr Ground kGrounds[] = {{"title_meadow", &Tone::Green, "PatternCard"},
                               {"title_flash", &Tone::Orange, "PatternBooster"},
                               {"title_net", &Tone::Blue, "PatternString"},
                               {"title_ember", &Tone::Red, "PatternSurprise"},
                               {"title_royal", &Tone::Epic, "PatternTitles"}};

// Null if the title has no background or its name isn't in the table. Show then hides the pattern,
// and LoadArt may look for a tournament's picture instead.
const Ground* GroundOf(const PlayerTitle& title) {
  if (!title.Background) return nullptr;
  const auto found = std::ranges::find(kGrounds, title.Background->SpriteName, &Ground::Name);
  return found == std::end(kGrounds) ? nullptr : &*found;
}

// Null only means that the title has no tournament data. Place 2 gives silver, while places
// outside 1 to 3 still give violet, and so a medal.
const Tone* MetalOf(const PlayerTitle& title) {
  if (!title.AssetData) return nullptr;
  const int32_t place = title.AssetData->Position;
  return place >= 1 && place <= int32_t(kMetals.size()) ? kMetals[size_t(place - 1)] : &Tone::Violet;
}

bool HasOwnBorder(const PlayerTitle& title) { return title.Border && !title.Border->SpriteName.empty(); }

// Returns the name of the border for the title's league and place. Empty if the title wasn't won in a
// tournament, or the place was below third.
std::string TournamentBorderOf(const PlayerTitle& title) {
  constexpr std::array places{"Gold", "Silver", "Bronze"};
  const auto& won = title.AssetData;
  // Past this check the league has at least one letter, which the capitalization below relies on.
  // League "pro" with place 2 gives "TitlePro-Silver", and "grand_tour" with place 1 gives
  // "TitleGT-Gold".
  if (!won || won->League.empty() || won->Position < 1 || won->Position > int32_t(places.size())) return {};
  std::string league = won->League == "grand_tour" ? "GT" : won->League;
  if (league[0] >= 'a' && league[0] <= 'z') league[0] -= 'a' - 'A';
  return "Title" + league + "-" + places[size_t(won->Position - 1)];
}

}  // namespace

PlayerTitleView& PlayerTitleView::Create(theme::Parent parent) {
  Image& ribbon = theme::CreatePanel(parent, Size);
  ribbon.GetObject().name = "PlayerTitle";
  auto& view = ribbon.GetObject().Add<PlayerTitleView>();
  RectTransform& room = RectTransform::Create("Pattern", &ribbon.GetTransform());
  room.Fill(24, 6, 24, 6);
  room.GetObject().Add<RectMask>();
  // The pattern is as large as the ribbon is wide, so the mask around it has to cut off what
  // sticks out.
  view._pattern = &theme::CreateIcon(room, "", Size.x);
  theme::CreateText(ribbon, "", theme::Caption(Tone::Violet, 38)).GetRect().Fill(62, 4, 62, 4);
  view._medal = &theme::Pin(theme::CreateIcon(ribbon, "trophy"), {0, 0.5f}, {40, 0}, {60, 60});
  view._selectedImage = &theme::Pin(theme::CreateIcon(ribbon, "done"), {1, 0.5f}, {-36, 0}, {56, 56});
  ribbon.GetObject().Add<AnimatedButton>().Clicked.Add<&PlayerTitleView::OnClick>(&view);
  view.SetupEmpty();
  return view;
}

void PlayerTitleView::Show(const PlayerTitle& title, bool answersTouches) {
  _title = title;
  // The callback in LoadArt doesn't check which title it belongs to, so a load for the previous
  // title must be let go before this one is drawn.
  _loading = {};
  const Tone* metal = MetalOf(title);
  const Ground* ground = GroundOf(title);
  // The medal's colour wins over the background's. A title for place 2 on "title_meadow" is silver
  // with the meadow's pattern; without tournament data it is green.
  const Tone& tone = metal ? *metal : ground ? *ground->Colour : Tone::Violet;
  _pattern->GetObject().SetActive(ground != nullptr);
  // Loaded art is drawn in full white, so the faint tint has to be restored for the built-in
  // patterns.
  _pattern->color = core::Color::White.WithAlpha(0.14f);
  if (ground) _pattern->sprite = Sprites::Find(ground->Pattern);
  auto& ribbon = *GetObject().Get<Image>();
  // A whole new surface also removes the fill and border that LoadBorder may have left from
  // another title.
  ribbon.surface = Surface(tone.Fill(), 24).Slant(14, 14).Border(4).Gloss(0.2f).Shadow(10, 5);
  ribbon.takesTouches = answersTouches;
  const bool hasPicture = HasOwnBorder(title);
  _medal->sprite = Sprites::Find(hasPicture ? title.Border->SpriteName : "trophy");
  _medal->GetObject().SetActive(metal || hasPicture);
  _selectedImage->GetObject().SetActive(false);
  Text& name = theme::CaptionOf(*this);
  theme::Dress(name, theme::Caption(tone, 38));
  Localizer::ApplyLocalization(&name, title.LocalizationKey);
  GetObject().Get<AnimatedButton>()->SetInteractable(answersTouches);
  GetObject().SetActive(true);
}

void PlayerTitleView::Setup(const PlayerTitle& title, bool enableTooltip) {
  _isSelectable = false;
  Show(title, enableTooltip);
}

void PlayerTitleView::SetupSelectable(const PlayerTitle& title, bool isSelected) {
  _isSelectable = true;
  // The title that is already selected doesn't answer touches. The mark is set after Show, which
  // hides it.
  Show(title, !isSelected);
  _selectedImage->GetObject().SetActive(isSelected);
}

void PlayerTitleView::LoadArt(const Services& services) {
  // A border named by the title itself takes precedence, so nothing is loaded over it.
  if (!HasOwnBorder(_title)) LoadBorder(this, services).Forget();
  if (GroundOf(_title) || !_title.AssetData || _title.AssetData->AssetName.empty()) return;
  // The binding must name the four fields in the order of their declaration, although only the
  // first two are used.
  const auto& [bundle, name, place, league] = *_title.AssetData;
  _loading = LoadTournamentAssets(services, {bundle, name})->ApplyToCallback([this](const auto& look) {
    // Without a picture the ribbon stays plain, as its pattern was hidden for want of a known
    // background.
    if (!look || look->PlayerTitleBackgroundImage.empty()) return;
    _pattern->sprite = Sprites::Find(look->PlayerTitleBackgroundImage);
    _pattern->color = core::Color::White;
    _pattern->GetObject().SetActive(true);
  });
}

// Runs on after the caller has returned, so it holds the services by value and the view by a
// reference that can become empty. Id and border name are copied before the first wait, as the
// view may show another title by the time a bundle arrives.
core::Task<> PlayerTitleView::LoadBorder(core::Ref<PlayerTitleView> self, Services services) {
  const std::string id = self->_title.Id, name = TournamentBorderOf(self->_title);
  const auto load = [library = services->AssetBundleLibrary](const char* bundle) {
    return library->LoadAssetBundle(bundle, assets::BundleLoadIntent::ByDemand);
  };
  const auto isStillShown = [&] { return self && self->_title.Id == id; };
  if (!name.empty()) {
    const auto borders = co_await load("tournamentplayertitle");
    if (!isStillShown()) co_return;
    // If the bundle or this border is missing, the search goes on below with a picture for the
    // title's id.
    if (const auto border = borders ? borders->LoadAsset<PlayerTitleBorder>(name) : nullptr) {
      Surface& ribbon = self->GetObject().Get<Image>()->surface;
      ribbon.fill = Fill::Of(border->Colors);
      ribbon.Border(6, border->Line);
      // The medal needn't be switched on here: a border name exists only for titles with
      // tournament data, and Show gives those a medal.
      self->_medal->sprite = Sprites::Find(border->Medal);
      co_return;
    }
  }
  const auto pictures = co_await load("remoteplayertitles");
  if (!pictures || !isStillShown()) co_return;
  for (const auto& [key, picture] : pictures->LoadAssets<PlayerTitleAsset>()) {
    if (picture->TitleID != id) continue;
    self->_medal->sprite = Sprites::Find(picture->SpriteName);
    // A title without tournament data had its medal hidden by Show.
    self->_medal->GetObject().SetActive(true);
    co_return;
  }
}

void PlayerTitleView::SetupEmpty() { GetObject().SetActive(false); }

void PlayerTitleView::OnClick() {
  // Passes a copy of the id, so a listener can set up this view with another title without
  // changing the id it was given.
  if (_isSelectable) return Selected(std::string(_title.Id));
  auto& tooltip = TooltipView::Create(*this);
  tooltip.SetupHeader(Sprites::Find("trophy"), MetalOf(_title) ? *MetalOf(_title) : Tone::Violet,
                      Localizer::Localize(_title.LocalizationKey));
  tooltip.Setup(Describe(_title));
  tooltip.Show();
}

// A tournament's title names place, tournament, league and year, if all of them are known.
LocalizedString PlayerTitleView::Describe(const PlayerTitle& title) {
  const auto& subtitle = title.Subtitle;
  const auto& won = title.AssetData;
  // One missing part is enough to fall back to the title's general text, as is a place below
  // third. Place 2 in league "pro" uses "player_title_position_2" and "league_pro_name".
  if (!subtitle || subtitle->LocalizationKey.empty() || subtitle->TournamentKey.empty() ||
      subtitle->Year < 1 || !won || won->League.empty() || won->Position < 1 ||
      won->Position > int32_t(kMetals.size()))
    return Localizer::Localize(title.LocalizationInfoKey);
  return Localizer::Localize(subtitle->LocalizationKey,
                             {Localizer::Localize("player_title_position_" + std::to_string(won->Position)),
                              Localizer::Localize(subtitle->TournamentKey),
                              Localizer::Localize("league_" + won->League + "_name"), subtitle->Year});
}

static core::Task<std::vector<std::shared_ptr<const VipVisuals>>> LoadAllVipVisuals(Services services) {
  std::vector<std::shared_ptr<const VipVisuals>> tiers;
  const auto bundle = co_await services->AssetBundleLibrary->LoadAssetBundle(
      "viptiervisualsassetbundle", assets::BundleLoadIntent::ByDemand);
  // A missing bundle leaves the list empty, so callers find no tier and show no badge or coloured
  // frame.
  if (bundle)
    for (auto& [name, visuals] : bundle->LoadAssets<VipVisuals>()) tiers.push_back(std::move(visuals));
  co_return tiers;
}

VipVisualsTask LoadVipVisuals(Services services, int32_t vipTier) {
  // Players without a subscription cost no bundle load. A tier that the bundle doesn't have gives
  // null as well.
  if (vipTier < 1) co_return nullptr;
  const auto tiers = co_await LoadAllVipVisuals(services);
  const auto found = std::ranges::find(tiers, vipTier, &VipVisuals::Tier);
  co_return found == tiers.end() ? nullptr : *found;
}

// The pointer is borrowed from the task's result, so use it only while the task is alive. Null
// covers a failed load as well as a player without visuals.
const VipVisuals* FindVisuals(const VipVisualsTask& ended) {
  return ended.HasSucceeded() ? ended.Get().get() : nullptr;
}

core::Task<std::vector<int32_t>> GetVipTiers(Services services) {
  const auto all = co_await LoadAllVipVisuals(services);
  std::vector<int32_t> tiers;
  // Tiers keep the order in which the bundle lists them; they are neither sorted nor freed of
  // duplicates.
  for (const auto& visuals : all) tiers.push_back(visuals->Tier);
  co_return tiers;
}

PlayerNameWithBadgeView& PlayerNameWithBadgeView::Create(theme::Parent parent,
                                                         const theme::Lettering& lettering) {
  RectTransform& row = RectTransform::Create("PlayerNameWithBadge", &parent.transform);
  row.GetObject().Add<Row>(StackStyle{.spacing = 12, .align = 0});
  row.FitContent(true, true);
  auto& view = row.GetObject().Add<PlayerNameWithBadgeView>();
  view._name = &theme::CreateText(row, "", lettering);
  // Players choose their names, so tags in them shouldn't be interpreted.
  view._name->SetTags(false);
  view._name->GetRect().SetHints(
      {.least = {0, -1}, .shrinksFirst = true});  // the name shrinks before the badge
  view._badge = &theme::CreatePanel(row, {56, 56});
  view._badge->GetRect().SetHints({.least = {56, 56}, .preferred = {56, 56}});
  view._badgeIcon = &theme::CreateIcon(*view._badge, "", 42);
  return view;
}

void PlayerNameWithBadgeView::Setup(std::string_view name, VipVisualsTask vip) {
  _name->SetText(std::string(name));  // not localized: names keep the direction of their own letters
  _badge->GetObject().SetActive(false);
  // Counts the setups, so that a slow load can tell whether it is outdated. If it began at 5 and
  // the row has since been given another player, it finds 6 and leaves the badge alone. Counting
  // comes before the check for a task, as a setup without one must also outdate earlier loads.
  ++_shown;
  if (!vip) return;
  vip.Then(this, [this, shown = _shown](const VipVisualsTask& loaded) {
    const VipVisuals* const visuals = FindVisuals(loaded);
    if (!visuals || shown != _shown) return;
    _badge->surface = Surface(Fill::Of(visuals->Badge), 18).Border(4);
    _badgeIcon->sprite = Sprites::Find(visuals->BadgeIcon);
    _badge->GetObject().SetActive(true);
  });
}

}  // namespace ui
