/*
 * Draws requests for cheers: a list cell for any member's request, a smaller panel for the
 * player's own, and a text that keeps a message's age current. Each Create builds the widgets
 * empty, and the setup method must then fill them from the request and the configs. The cell can
 * be set up repeatedly: a different request id replaces everything at once, while the same id lets
 * the bar glide to its new value before the texts and button follow. Both request views share the
 * helpers for the bag's name and picture, the bar and the limit of cheers.
 */
#include "ui/screens/clubs/cheer_ups.h"

#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/tour_label.h"
#include "engine/core/time.h"
#include "engine/ui/layout.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/name_in_sentence.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"

namespace ui {

using metagame::CheerUpRequestFullInfo;

namespace {

constexpr core::Color kCocoa = theme::Rgb(0x5A2F00), kPaleCocoa = theme::Rgb(0x8A5A1A);

// "Silver bag, tour 2"
LocalizedString LabelOfBag(const Services& services, const CheerUpRequestFullInfo& request) {
  // Without assets for the bag's type, the label falls back to the sponsor bag's name key.
  const auto looks = services->BagAssets->GetBagAssetsByType(request.Type);
  return Localizer::Localize(
      "cheer_up_bag_label",
      {MetagameUtil::GetBagLabelByAssetName(looks ? looks->NameKey : "bag_sponsor_name"),
       assets::GetTourLabel(services->Configs->TourConfig->GetTourById(request.Tour))});
}

int32_t MaxCheers(const Services& services) {
  // At least 1, because callers divide by the result: a configured 0 would otherwise give a
  // progress that is no number.
  return std::max(1, services->Configs->CheerUpBagConfig->MaxCheerUpPerBag);
}

void ShowBagOf(const Services& services, const CheerUpRequestFullInfo& request,
               assets::SpritePromiseImageWrapper& picture) {
  picture.SetSprite(
      services->BagAssets->GetBagSpritePromise(services->BagAssets->GetBagAssetsByType(request.Type)));
}

Bar& CreateCheersBar(theme::Parent parent, const theme::Tone& tone, core::Color track) {
  Bar& bar = theme::CreateProgressBar(parent, tone);
  bar.track = Surface(track, 100);
  bar.inset = 6;
  return bar;
}

}  // namespace

MessageAgeView& MessageAgeView::Create(theme::Parent parent, const theme::Lettering& lettering) {
  // Added to the text's own object, which is where Show looks for the Text.
  return theme::CreateText(parent, "", lettering).GetObject().Add<MessageAgeView>();
}

void MessageAgeView::Setup(std::shared_ptr<const foundation::IClock> clock, int64_t unixSeconds) {
  _clock = std::move(clock);
  _time = unixSeconds;
  Show();
}

void MessageAgeView::Show() {
  // Each showing starts a new wait, including the one that Setup causes.
  _sinceShown = 0;
  // A time ahead of the clock counts as just now: with the clock at 1000 and a message from 1005,
  // -5 becomes 0.
  const int64_t seconds = std::max<int64_t>(0, _clock->Now() - _time);
  Localizer::ApplyLocalization(GetObject().Get<Text>(),
                               MetagameUtil::PrettyStringFromSecondsChatMessage(seconds));
}

void MessageAgeView::Update() {
  constexpr float often = 59;
  // The clock is null until Setup, and then neither time is added nor text shown. Afterwards the
  // text is renewed once more than 59 seconds have added up, not on each frame.
  if (_clock && (_sinceShown += core::Time::Delta()) > often) Show();
}

// Others' requests

CheerUpRequestCellView& CheerUpRequestCellView::Create(theme::Parent parent) {
  constexpr float left = 218, right = 340;
  Image& ground = theme::CreatePanel(parent, {},
                                     Surface({theme::Rgb(0xFFF3C9), theme::Rgb(0xFFD98A)}, 32)
                                         .Border(5)
                                         .Base(8, theme::Rgb(0x6A3A00, 0.7f)));
  ground.takesTouches = false;
  ground.GetRect().Fill(0, 8, 0, 0);
  auto& cell = ground.GetObject().Add<CheerUpRequestCellView>();
  cell._bag = &theme::Pin(theme::CreateIcon(ground, ""), {0, 0.5f}, {108, 0}, {176, 176});
  // Makes a line of text that hangs from the top edge and stretches with the cell. `top` and `end`
  // are distances from the upper and right edges: the message covers 22 to 78 from the top, and
  // the bag's label starts just below, at 80.
  const auto line = [&](core::Color ink, float size, float top, float height, float end) {
    Text& text = theme::CreateText(ground, "", theme::Strong(ink, size).At(Align::Left));
    text.GetRect().SetAnchors({0, 1}, {1, 1});
    text.GetRect().SetOffsets({left, -top - height}, {-end, -top});
    return &text;
  };
  cell._message = line(kCocoa, 40, 22, 56, 236);
  cell._bagLabel = line(kPaleCocoa, 34, 80, 48, 60);
  cell._age = &MessageAgeView::Create(ground, theme::Plain(kPaleCocoa, 28).At(Align::Right));
  // Covers 30 to 230 from the right edge, which is why the message beside it ends at 236.
  theme::Pin(*cell._age, {1, 1}, {-130, -50}, {200, 44});
  cell._progress = &CreateCheersBar(ground, theme::Tone::Green, kCocoa.WithAlpha(0.35f));
  RectTransform& bar = theme::RectOf(*cell._progress);
  bar.SetAnchors({0, 0}, {1, 0});
  // Ends 340 from the right edge, clear of the button, which covers 32 to 292.
  bar.SetOffsets({left, 58}, {-right, 114});
  cell._received = &theme::CreateText(*cell._progress, "", theme::Caption(theme::Tone::Orange, 32));

  cell._cheerUpButton = &CreateTextButton(ground, "CheerUp", "cheer_up_button", theme::ButtonStyle::Green);
  theme::Dress(theme::CaptionOf(*cell._cheerUpButton), theme::Caption(theme::Tone::Green, 44));
  theme::CaptionOf(*cell._cheerUpButton).GetRect().Fill(12, 6, 12, 6);
  theme::Pin(*cell._cheerUpButton, {1, 0}, {-162, 90}, {260, 108});
  cell._cheerUpButton->Clicked.Add<&CheerUpRequestCellView::OnCheerUp>(&cell);
  cell._completed =
      &CreateLocalizedText(ground, "cheer_up_request_completed", theme::Strong(theme::GainInk, 40).Wrapped());
  // Has the same place as the button. ShowStatus never shows both.
  theme::Pin(*cell._completed, {1, 0}, {-162, 90}, {260, 108});
  return cell;
}

void CheerUpRequestCellView::Setup(const Services& services, const CheerUpRequestFullInfo& request) {
  const int32_t most = MaxCheers(services);
  // Stores the new id and compares the old one with it, so a recycled cell notices that it now
  // shows another request.
  const bool isNew = std::exchange(_requestId, request.Id) != request.Id;
  const bool isOwn = request.PlayerPublicId == services->Caches->PlayerCache->PublicId();
  const float progress = float(request.CheerUpsReceived) / float(most);
  // A fill still running from an earlier Setup would go on moving the bar, and at its end show the
  // status of outdated data or of another request.
  core::Tween::KillAll(*_progress);
  if (isNew) {
    // Made on first use and kept, so that later bags go through the same wrapper.
    if (!_bagPicture) _bagPicture.emplace(*_bag);
    ShowBagOf(services, request, *_bagPicture);
    Localizer::ApplyLocalization(_bagLabel.Get(), LabelOfBag(services, request));
    _age->Setup(services->Clock, request.CreatedAt.ToUtc().UnixSeconds());
    // Set without a tween, so the check below finds no difference and a new request shows its
    // status at once.
    _progress->value = progress;
  }
  // Also the way for changes that leave the count alone, such as CheeredUp turning true.
  if (std::abs(progress - _progress->value) < 0.001f) return ShowStatus(request, most, isOwn);
  // ShowStatus runs only when the bar has arrived, so the button has to be turned off now to
  // refuse taps during the fill.
  if (request.CheeredUp) DisableCheerUpButton();
  // Going from 2 to 3 of 10 cheers moves the bar from 0.2 to 0.3. The lambda holds a copy of the
  // request, since the caller's reference may not last until the tween ends.
  core::TweenTo(*_progress, _progress->value, progress, 0.4f).OnEnd([this, request, most, isOwn] {
    ShowStatus(request, most, isOwn);
  });
}

void CheerUpRequestCellView::ShowStatus(const CheerUpRequestFullInfo& request, int32_t mostCheers,
                                        bool isOwn) {
  // The count may exceed the limit, for example after the configured limit has been lowered, and
  // the request is still complete.
  const bool isComplete = request.CheerUpsReceived >= mostCheers;
  Localizer::ApplyLocalization(_message.Get(),
                               isOwn        ? "cheer_up_request_from_you"
                               : isComplete ? "cheer_up_request_completed_message"
                                            : "cheer_up_request_message",
                               {NameInSentence(request.PlayerName)});
  Localizer::ApplyLocalization(_received.Get(), "cheer_up_received", {request.CheerUpsReceived, mostCheers});
  // For the player's own request both this text and the button stay hidden, whether it is complete
  // or not.
  _completed->GetObject().SetActive(isComplete && !isOwn);
  _cheerUpButton->GetObject().SetActive(!isComplete && !isOwn);
  // Also turns the button on again after DisableCheerUpButton, if the request hasn't been cheered
  // up.
  _cheerUpButton->SetInteractable(!request.CheeredUp);
  theme::Dress(*_cheerUpButton, request.CheeredUp ? theme::ButtonStyle::Grey : theme::ButtonStyle::Green);
}

void CheerUpRequestCellView::DisableCheerUpButton() { _cheerUpButton->SetInteractable(false); }

void CheerUpRequestCellView::OnCheerUp() {
  // A copy, because a listener may cause a new Setup, which would change _requestId while the
  // event still passes it by reference.
  const std::string id = _requestId;
  CheerUpClicked(id, theme::RectOf(*_cheerUpButton).WorldRect().Center());
}

void CheerUpRequestCellView::TransitionEnter(float delay) {
  // The cell shrinks right away and waits at 0.8 of its size until its delay is over. OutBack then
  // carries it slightly past full size before it settles.
  GetTransform().SetLocalScale(core::Vector3::One * 0.8f);
  core::TweenLocalScale(GetTransform(), core::Vector3::One, 0.35f).Eased(core::Ease::OutBack).Delayed(delay);
}

// The player's own request

OwnCheerUpRequestView& OwnCheerUpRequestView::Create(theme::Parent parent) {
  // Room for the texts: the bag's picture ends at 66 + 48 = 114 from the left, and the bar begins
  // 150 + 123 = 273 from the right.
  constexpr float left = 126, right = 296;
  Image& ground = theme::CreatePanel(
      parent, {},
      Surface({theme::Rgb(0x8A5BFF), theme::Rgb(0x4A22B8)}, 30).Border(4).Base(8, theme::Rgb(0x24106A)));
  ground.GetObject().name = "OwnCheerUpRequest";
  ground.takesTouches = false;
  auto& view = ground.GetObject().Add<OwnCheerUpRequestView>();
  view._bag = &theme::Pin(theme::CreateIcon(ground, ""), {0, 0.5f}, {66, 0}, {96, 96});
  view._bagLabel = &theme::CreateText(ground, "", theme::Strong(core::Color::White, 34).At(Align::Left));
  view._bagLabel->GetRect().Fill(left, 54, right, 14);
  view._status = &theme::CreateText(ground, "", theme::Plain(theme::Rgb(0xE0D2FF), 28).At(Align::Left));
  view._status->GetRect().Fill(left, 14, right, 62);
  view._progress = &CreateCheersBar(ground, theme::Tone::Orange, theme::Rgb(0x1D0A5A, 0.6f));
  theme::Pin(*view._progress, {1, 0.5f}, {-150, 0}, {246, 54});
  view._received = &theme::CreateText(*view._progress, "", theme::Caption(theme::Tone::Violet, 34));
  return view;
}

// Each call sets everything directly. Unlike in the list's cell, the bar jumps to its value.
void OwnCheerUpRequestView::SetupView(const Services& services, const CheerUpRequestFullInfo& request) {
  const int32_t most = MaxCheers(services);
  if (!_bagPicture) _bagPicture.emplace(*_bag);
  ShowBagOf(services, request, *_bagPicture);
  Localizer::ApplyLocalization(_bagLabel.Get(), LabelOfBag(services, request));
  Localizer::ApplyLocalization(_status.Get(), request.CheerUpsReceived < most ? "cheer_up_request_progress"
                                                                              : "cheer_up_request_completed");
  // With 3 of 10 cheers this reads "3/10", and the bar below stands at 0.3.
  _received->SetText(std::to_string(request.CheerUpsReceived) + "/" + std::to_string(most));
  _progress->value = float(request.CheerUpsReceived) / float(most);
}

}  // namespace ui
