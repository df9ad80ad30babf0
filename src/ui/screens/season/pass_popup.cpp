/*
 * Draws the frame shared by the season popups, and the lists of perks and rewards that can go
 * inside it. BuildCard makes all parts of the frame once, and Customize can then dress them again
 * whenever a look arrives. The lists are filled from constant tables and rebuilt at each call. A
 * popup fills a list first, then passes its number of lines to FitTo, which sets the popup's
 * height and colours the new texts.
 */
#include "ui/screens/season/pass_popup.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/animation/timeline.h"
#include "engine/core/format.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/rewards/rewards_summary.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/fx/fx_timeline.h"
#include "ui/kit/localization/localization_manager.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/uniform_font_scaler.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

using metagame::PremiumPerksConfig;
using metagame::RewardsSummary;
using theme::Pin;

namespace {

constexpr float kTextLeft = 48, kTextWidth = 560, kNameWidth = 480;
constexpr float kLine = 72, kBetween = 6, kContents = 392;
constexpr float kAbove = 220;  // room for the close button and the heading
constexpr core::Vector2 kChampion{560, 700};

// Ties a flag of the configuration, through a pointer to member, to its icon and words. A further
// perk only needs a row in kPerks, and the order of the rows is the order on the screen.
struct Perk {
  bool PremiumPerksConfig::*isOffered;
  const char *icon, *textKey;
};
constexpr Perk kPerks[] = {
    {&PremiumPerksConfig::ShowPremiumQuest, "star", "pass_perk_premium_quest"},
    {&PremiumPerksConfig::ShowQuestReroll, "refresh", "pass_perk_quest_reroll"},
    {&PremiumPerksConfig::ShowBagReroll, "cards", "pass_perk_bag_reroll"},
    {&PremiumPerksConfig::FreeEntryEnabled, "ticket", "pass_perk_free_entry"},
    {&PremiumPerksConfig::BagQueueEnabled, "bag", "pass_perk_bag_queue"},
    {&PremiumPerksConfig::ShowExtraDeck, "racket", "pass_perk_extra_deck"},
    {&PremiumPerksConfig::ShowFasterMaxedOutCooldown, "clock", "pass_perk_faster_trade"}};

// Ties a way to count one kind of reward to its icon and words. The instances of Cards and the
// lambdas without captures both convert to plain function pointers, so the table can be constexpr.
struct Total {
  int32_t (*count)(const RewardsSummary& rewards);
  const char *icon, *textKey;
};
template <metagame::ItemRarity Rarity>
int32_t Cards(const RewardsSummary& rewards) {
  // A rarity without an entry in the map counts as 0, and the map of a const summary can't be read
  // with operator[].
  const auto found = rewards.TotalPerRarity.find(Rarity);
  return found == rewards.TotalPerRarity.end() ? 0 : found->second;
}
constexpr Total kTotals[] = {
    {Cards<metagame::ItemRarity::COMMON>, "common_cards", "common_items_amount"},
    {Cards<metagame::ItemRarity::RARE>, "rare_card", "rare_items_amount"},
    {Cards<metagame::ItemRarity::EPIC>, "epic_card", "epic_items_amount"},
    {Cards<metagame::ItemRarity::UNIQUE>, "unique_card", "unique_items_amount"},
    {[](const RewardsSummary& rewards) { return rewards.TotalHardCurrency; }, "gem", "hard_currency_amount"},
    {[](const RewardsSummary& rewards) { return rewards.TotalStrings; }, "string", "strings_amount"},
    {[](const RewardsSummary& rewards) { return rewards.TotalTickets; }, "ticket",
     "tickets_items_amount_label"},
    {[](const RewardsSummary& rewards) { return rewards.TotalWildcards; }, "wildcard",
     "wildcard_items_amount_label"},
    {[](const RewardsSummary& rewards) { return rewards.TotalSkins; }, "shirt", "skins_amount_label"}};

void AddLine(theme::Parent list, const char* icon, const LocalizedString& words) {
  RectTransform& line = RectTransform::Create("line", &list.transform);
  // FitTo reckons with kLine for each line, so another height here would make the popup too tall
  // or too short.
  line.SetHints({.preferred = {kTextWidth, kLine}});
  Pin(theme::CreateIcon(line, icon), {0, 0.5f}, {34, 0}, {64, 64});
  Text& text = theme::CreateText(line, "", theme::Strong(core::Color::White, 38).At(Align::Left));
  text.GetRect().Fill(88, 0, 0, 0);
  Localizer::ApplyLocalization(&text, words);
}

// Returns the text so that ApplyPremiumPerks can hand it to the scaler. Long words wrap, and may
// shrink to half their size.
Text& AddPlate(theme::Parent list, const char* icon, const LocalizedString& words) {
  Image& plate = theme::CreatePanel(list, {}, Surface(theme::Night.WithAlpha(0.4f), 20));
  Pin(theme::CreateIcon(plate, icon), {0, 0.5f}, {40, 0}, {54, 54});
  theme::Lettering lettering = theme::Strong(core::Color::White, 34).At(Align::Left).Wrapped();
  lettering.style.leastScale = 0.5f;
  lettering.style.lineSpacing = 0.84f;
  Text& text = theme::CreateText(plate, "", lettering);
  text.GetRect().Fill(76, 0, 8, 0);
  Localizer::ApplyLocalization(&text, words);
  return text;
}

// Old lines are switched off as well as destroyed because CountLines counts active children.
// Otherwise a list of five lines that is refilled with three would count eight until the next
// frame.
void Clear(core::Transform& list) {
  for (core::Transform& child : list.Children()) {
    child.GetObject().SetActive(false);  // Destroy only takes effect after this frame
    child.GetObject().Destroy();
  }
}

// Puts the grid and the view on the same object, which is why SetColumns and CreatePlates can
// fetch the grid without a test for null.
template <class T>
T& CreateList(theme::Parent parent, const char* name) {
  RectTransform& list = RectTransform::Create(name, &parent.transform);
  list.SetSize({kTextWidth, kLine});
  list.FitContent(false, true);
  list.GetObject().Add<Grid>(GridStyle{.columns = 1, .spacing = {16, kBetween}});
  return list.GetObject().Add<T>();
}

// The champion appears, then the light behind them pulsates.
std::shared_ptr<const animation::TimelineAsset> Film() {
  // Built at the first call and then shared by all popups. It holds track names instead of
  // objects, and each popup binds its own parts to "Character" and "Glow" in BuildCard, so the
  // names must match there.
  static const auto film = [] {
    const auto grow = std::make_shared<FxScaleEffect>();
    grow->StartScale = {0.85f, 0.85f, 1};
    grow->EaseCurve = core::Curve({{0, 0, 0, 3}, {0.6f, 1.1f}, {1, 1}});
    // The curve rises to 1.1 before it settles at 1, and a clamped effect would lose that
    // overshoot.
    grow->Clamp = false;
    const auto breathe = std::make_shared<FxScaleEffect>();
    breathe->StartScale = core::Vector3::One;
    breathe->FinalScale = {1.15f, 1.15f, 1};
    // Starts and ends at 0, so the glow has its plain size at both ends and repeats without a
    // jump.
    breathe->EaseCurve = core::Curve({{0, 0}, {0.5f, 1}, {1, 0}});
    // The glow's clip runs from 0.5 to 4.5 seconds. The loop track gets that end and 0.5 * 60 =
    // 30, the length of the entrance counted in sixtieths of a second, so the glow repeats and the
    // entrance doesn't.
    constexpr double in = 0.5, round = 4;
    auto asset = std::make_shared<animation::TimelineAsset>();
    asset->tracks = {
        FxTrack("Character", {{.duration = in, .effects = {std::make_shared<FxAlphaEffect>(), grow}}}),
        FxTrack("Glow", {{.start = in, .duration = round, .effects = {breathe}}}),
        SectionLoopTrack(in + round, uint64_t(in * 60))};
    return asset;
  }();
  return film;
}

}  // namespace

BattlePassPerksSummaryView& BattlePassPerksSummaryView::Create(theme::Parent parent) {
  return CreateList<BattlePassPerksSummaryView>(parent, "BattlePassPerksSummaryView");
}

BattlePassPerksSummaryView& BattlePassPerksSummaryView::CreatePlates(theme::Parent parent) {
  auto& view = Create(parent);
  // The scaler also serves as the mark of the plate style: ApplyPremiumPerks makes plates if it is
  // set and plain lines if it is null.
  view._sizes = &view.GetObject().Add<UniformFontScaler>();
  view.GetObject().Get<Grid>()->SetStyle({.columns = 2, .cell = {0, 84}, .spacing = {14, 12}});
  return view;
}

void BattlePassPerksSummaryView::ApplyPremiumPerks(const PremiumPerksConfig& perks) {
  Clear(GetTransform());
  std::vector<core::Ref<Text>> words;
  for (const Perk& perk : kPerks) {
    // The dot binds tighter than .*, so this takes the member pointer from the row first and then
    // reads that flag from perks.
    if (!(perks.*perk.isOffered)) continue;
    const LocalizedString name = Localizer::Localize(perk.textKey);
    if (_sizes)
      words.emplace_back(&AddPlate(*this, perk.icon, name));
    else
      AddLine(*this, perk.icon, name);
  }
  // Runs even if no perk is offered, so the scaler doesn't keep the texts of plates that have just
  // been cleared.
  if (_sizes) _sizes->SetTargets(std::move(words));
}

static int32_t CountLines(const core::Transform& list) {
  int32_t visible = 0;
  // Looks at the line's own switch and not at its parents', so the count is also right while the
  // list itself is hidden. Each active line adds 1.
  for (const core::Transform& line : list.Children()) visible += line.GetObject().IsActiveSelf();
  return visible;
}
int32_t BattlePassPerksSummaryView::TotalVisible() const { return CountLines(GetTransform()); }
int32_t BattlePassRewardsSummaryView::TotalVisible() const { return CountLines(GetTransform()); }

BattlePassRewardsSummaryView& BattlePassRewardsSummaryView::Create(theme::Parent parent) {
  return CreateList<BattlePassRewardsSummaryView>(parent, "BattlePassRewardsSummaryView");
}

// Passes a whole new style to the grid, so the spacing has to be given again. The anchors span the
// parent's width with no extra size, and the pivot at the top lets the list grow downwards.
void BattlePassRewardsSummaryView::SetColumns(int columns) {
  core::SceneObject& object = GetObject();
  object.Get<Grid>()->SetStyle({.columns = columns, .spacing = {16, kBetween}});
  RectTransform& rect = theme::RectOf(*this);
  rect.SetAnchors({0, 1}, {1, 1});
  rect.SetPivot({0.5f, 1});
  rect.SetSizeDelta({0, kLine});
  rect.SetOffset({});
}

// A kind with a count of 0 gets no line, so TotalVisible gives the number of kinds and not of
// items: 12 common cards and 3 gems make two lines.
void BattlePassRewardsSummaryView::SetRewards(const RewardsSummary& rewards) {
  Clear(GetTransform());
  for (const Total& total : kTotals)
    if (const int32_t count = total.count(rewards); count > 0)
      AddLine(*this, total.icon, Localizer::Localize(total.textKey, {core::FormatNumber(count, "N0")}));
}

// The popup

bool HasClassicPass(const Services& services) {
  return services->Configuration->RemoteConfiguration().BattlePassUILayout == "Classic";
}

// BuildCard places the champion on the right, so being mirrored means left. The classic layout is
// mirrored if the language runs from left to right, and the other layout if it doesn't.
static bool IsCardMirrored(const Services& services) {
  return HasClassicPass(services) == LocalizationManager::IsSelectedLanguageLeftToRight();
}

void ApplyPassLayout(const Services& services, RectTransform& card) {
  card.SetMirrored(IsCardMirrored(services));
}

// Runs once, from Create, before the popup's own parts are added. Parts made later lie over
// earlier ones, so the picture, the bar and the champion come before the texts.
void BattlePassPopupView::BuildCard() {
  Panel().GetObject().Get<Image>()->SetEnabled(false);
  Image& heading = theme::CreateHeading(Panel(), "", theme::Tone::Orange);
  Pin(heading, {0.5f, 1}, {0, -152}, {Width, 104});
  _heading = &theme::CaptionOf(heading);
  SetHeading("pro_pass_button");
  _time = &DateCountdown::Create(heading.GetTransform(), 42);
  RectTransform& time = theme::RectOf(*_time);
  time.SetAnchors({1, 0.5f}, {1, 0.5f});
  time.SetPivot({1, 0.5f});
  time.SetOffset({-32, 0});
  _time->SetLabel(Localizer::Localize("ends_in"));
  _time->SetForegroundColor(theme::PaleGold);
  // Stays hidden until SetRemainingTime gets more than 0 seconds.
  _time->GetObject().SetActive(false);

  Image& border = theme::CreatePanel(Panel(), {}, Surface(theme::Tone::Gold.Fill(), 52).Shadow(0, 12));
  border.GetRect().Fill(0, 0, 0, kAbove);
  _ground = &theme::CreatePanel(border, {}, Surface());
  _ground->GetRect().Fill(8, 8, 8, 8);
  _card = &border.GetRect();

  // Cuts the picture and the champion to the ground's rounded shape. The texts are children of the
  // border instead, so the mask doesn't touch them.
  _ground->GetObject().Add<ShapeMask>();
  _picture = &theme::CreateIcon(*_ground, "");
  _picture->preserveAspect = false;
  _leftBar = &theme::CreatePanel(*_ground, {}, Surface());  // behind the texts
  _leftBar->takesTouches = false;
  _leftBar->GetRect().SetAnchors({0, 0}, {0, 1});
  _leftBar->GetRect().SetOffsets({0, 0}, {kTextLeft + kTextWidth, 0});
  _character = &RectTransform::Create("Character", &_ground->GetTransform());
  Image& glow = Pin(theme::CreateIcon(*_character, "glow"), {0.5f, 0.5f}, {}, {760, 760});
  glow.color = theme::Rgb(0xFFF3D0, 0.6f);
  _character->SetAnchors({1, 1}, {1, 1});
  _character->SetSize(kChampion);
  _character->SetOffset({-222, -368});
  _champion = &theme::CreateIcon(*_character, "");

  auto& film = _ground->GetObject().Add<animation::Timeline>(Film());
  film.isInRealTime = true;
  film.Bind("Character", &_character->GetObject());
  film.Bind("Glow", &glow.GetObject());
  film.Play();

  // Places a text by its distance from the card's top edge. The values follow on from each other:
  // the number takes 34 to 86, the name 86 to 256 and the message 264 to 374, and the contents
  // start at 392. A taller text needs the later ones moved too.
  const auto text = [&](theme::Lettering lettering, float above, float lineHeight) -> Text* {
    Text& made = theme::CreateText(border, "", lettering.At(Align::Left));
    made.GetRect().SetAnchors({0, 1}, {0, 1});
    made.GetRect().SetOffsets({kTextLeft, -above - lineHeight}, {kTextLeft + kNameWidth, -above});
    return &made;
  };
  _number = text(theme::Caption(theme::Tone::Violet, 42), 34, 52);
  theme::Lettering name = theme::Title(80).Wrapped();
  name.style.lineSpacing = 0.84f;
  name.style.leastScale = 0.5f;
  _name = text(name, 86, 170);
  _logo = &theme::CreateIcon(border, "");
  _logo->GetRect().SetAnchors({0, 1}, {0, 1});
  _message = text(theme::Strong(core::Color::White, 38).Wrapped(), 264, 110);
  _contents = &RectTransform::Create("Contents", _card.Get());
  _contents->SetAnchors({0, 1}, {0, 1});
  _contents->SetPivot({0, 1});
  _contents->SetSize({kTextWidth, kLine});
  _contents->SetOffset({kTextLeft, -kContents});
  _contents->FitContent(false, true);
  _contents->GetObject().Add<Column>(StackStyle{.stretch = true});
  _plate = &theme::CreatePanel(*_contents, {}, Surface());
  _plate->takesTouches = false;
  SizeHints apart;
  // Keeps the plate out of the column's stacking, so it can lie behind the lines and reach past
  // them by 22 at the sides and 12 above and below.
  apart.ignored = true;
  _plate->GetRect().SetHints(apart);
  _plate->GetRect().Fill(-22, -12, -22, -12);
  // Gives the parts a defined state from a default look, because the season's assets only arrive
  // later through a callback.
  Customize({});
}

// Seven lines need 7 * 78 = 546 units. Three would need 234, so the minimum of 340 applies. The
// colouring is repeated here because the lines have just been made, with white text.
void BattlePassPopupView::FitTo(int32_t lines, float below) {
  const float contents = std::max(float(lines) * (kLine + kBetween), 340.f);  // room for the champion
  Panel().SetSize({Width, kAbove + kContents + contents + below});
  ColorContents();
}

void BattlePassPopupView::ColorContents() {
  for (core::SceneObject* part : _contents->GetObject().Tree())
    if (auto* words = part->Get<Text>()) words->color = _contentsColor;
}

void BattlePassPopupView::Customize(const SeasonAssets& look, bool isClassic) {
  const SeasonAssets::PopupCustomizationData& popup = look.PopupCustomization;
  // Picks the usual sprite for the classic layout or if there is no other one, and hides the image
  // if the chosen name is empty. The code below reads that active state to learn whether the
  // season brings its own champion or logo.
  const auto show = [&](Image& image, const std::string& other, const std::string& usual) {
    const std::string& name = isClassic || other.empty() ? usual : other;
    image.GetObject().SetActive(!name.empty());
    image.sprite = Sprites::Find(name);
  };
  show(*_picture, popup.BackgroundProPassRevamp, look.Background.Sprite);
  (isClassic ? popup.BackgroundOverride : popup.BackgroundOverrideProPassRevamp)
      .ApplyToBackground(_picture->GetRect());
  show(*_champion, popup.CharacterProPassRevamp, look.Character);
  (isClassic           ? popup.CharacterOverride
   : _isForSubscribers ? popup.CharacterOverrideBattlePassSubscriberRevamp
                       : popup.CharacterOverrideProPassRevamp)
      .Apply(_champion->GetRect(), {}, kChampion);
  // The season's champion takes the place of the player's own. The player's picture is null until
  // SetupCharacter has run, as in the call from BuildCard.
  if (_player) _player->GetObject().SetActive(!_champion->GetObject().IsActiveSelf());
  // By default the logo is centred on the space of the name: 48 + 480 / 2 = 288 across and 86 +
  // 170 / 2 = 171 down.
  show(*_logo, popup.LogoProPassRevamp, popup.Logo.empty() ? look.Logo : popup.Logo);
  (isClassic ? popup.LogoOverride : popup.LogoOverrideProPassRevamp)
      .Apply(_logo->GetRect(), {kTextLeft + kNameWidth / 2, -171}, {kNameWidth, 170});
  // Has to follow show, which may have switched the logo on, and come before the next line, which
  // shows the name only if there is no logo.
  if (_hasOwnTitle) _logo->GetObject().SetActive(false);
  _name->SetEnabled(!_logo->GetObject().IsActiveSelf());

  const Fill bar = Fill::Of(look.Background.LeftBarGradient);
  _leftBar->GetObject().SetActive(!bar.IsClear());
  _leftBar->surface = Surface(bar);
  _plate->surface = Surface(Fill::Of(look.Background.ContentGradient), 28);
  // Kept in a member as well, because lines that are added later get this colour from FitTo.
  _contentsColor = look.TextColors.CustomTextColor;
  ColorContents();
  _ground->surface = Surface(Fill::Of(look.Background.Gradient), 46);
  for (Text* words : {_number.Get(), _name.Get()})
    words->look.outlineColor = words->look.shadowColor = look.Line();
  _number->look.fill = look.TextColors.TitleRewardTrackTextColor;
  _name->color = look.TextColors.TitleTextColor;
  _message->color = look.TextColors.NormalTextColor;
  _number->SetEnabled(look.PopupCustomization.ShowSeasonNumber);
}

// Call this before the season's look is applied, since the choice between this picture and the
// season's champion is made in Customize and not here.
void BattlePassPopupView::SetupCharacter(const Services& services) {
  const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  _player = &CharacterPicture::Create(*_character, kChampion);
  assets::Look look = services->ItemAssets->GetLook(deck.ItemIds(), deck.Skin).OnPoster();
  look.LeftHanded = IsCardMirrored(services);  // keeps the racket away from the card's badge
  _player->Setup(look);
}

void BattlePassPopupView::SetSeason(const metagame::PlayerSeason& season) {
  Localizer::ApplyLocalization(
      _number.Get(), ToUpper(Localizer::Localize("season_title_label", {season.Season.Numeration})));
  SetName(Localizer::Localize(season.Season.NameKey));
}
void BattlePassPopupView::SetHeading(std::string_view key) {
  Localizer::ApplyLocalization(_heading.Get(), key);
}
void BattlePassPopupView::SetName(const LocalizedString& name) {
  Localizer::ApplyLocalization(_name.Get(), ToUpper(name));
}
void BattlePassPopupView::SetMessage(const LocalizedString& message) {
  Localizer::ApplyLocalization(_message.Get(), message);
}
void BattlePassPopupView::SetRemainingTime(int64_t seconds) {
  // The controller calls this each frame, so the countdown vanishes by itself if the season ends
  // while the popup is open.
  _time->GetObject().SetActive(seconds > 0);
  _time->SetRemainingTime(seconds);
}

}  // namespace ui
