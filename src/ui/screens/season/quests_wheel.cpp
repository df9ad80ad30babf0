/*
 * Lists the quests a player can advance now and shows them one by one on a small strip.
 * SetDataFetcher fetches the list, shows or hides the strip and rolls in the first quest; Update
 * then fetches a fresh list every few seconds and rolls in the next one. Two identical panels take
 * turns, one leaving while the other enters, so a fetcher has to be set before Update runs.
 */
#include "ui/screens/season/quests_wheel.h"

#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/quest_texts.h"

namespace ui {

std::vector<QuestsWheelViewModel> GetQuestsAvailableToWheel(const Services& services) {
  std::vector<QuestsWheelViewModel> quests;
  // There may be no bag at all, and one that isn't ready yet is left out.
  const metagame::MetagameVictoryBag* bag = services->Caches->BagCache->ClosestToOpenVictoryBag();
  if (bag && bag->IsReady(*services->Clock))
    quests.push_back({Localizer::Localize("quest_name_points_bag"), bag->Points, bag->PointsToUnlock});
  for (const auto& quest : services->Caches->QuestsCache->GetIncompleteQuests())
    quests.push_back({QuestName(*quest, services), quest->Score, quest->TargetScore});
  return quests;
}

QuestsWheelView& QuestsWheelView::Create(theme::Parent parent) {
  Image& strip = theme::CreatePanel(parent, Size, Surface(theme::Shade.WithAlpha(0.45f), 40));
  strip.GetObject().name = "QuestsWheelView";
  strip.takesTouches = false;
  // Cuts off the panels where they roll beyond the strip's edges.
  strip.GetObject().Add<RectMask>();
  auto& wheel = strip.GetObject().Add<QuestsWheelView>();
  theme::Pin(theme::CreateIcon(strip, "star"), {0, 0.5f}, {84, 0}, {112, 112});
  for (QuestWheelView& view : wheel._views) {
    view.visual = &RectTransform::Create("Quest", &strip.GetTransform());
    view.visual->Fill(164, 0, 44, 0);
    theme::Lettering name = theme::Strong(core::Color::White, 50),
                     progress = theme::Strong(theme::PaleGold, 50);
    view.name = &theme::CreateText(*view.visual, "", name.At(Align::Left));
    view.name->GetRect().Fill(0, 70, 220, 16);
    view.progress = &theme::CreateText(*view.visual, "", progress.At(Align::Right));
    view.progress->GetRect().Fill(0, 70, 0, 16);
    view.bar = &theme::CreateProgressBar(*view.visual, theme::Tone::Gold);
    view.bar->GetRect().SetAnchors({0, 0}, {1, 0});
    view.bar->GetRect().SetOffsets({0, 28}, {0, 64});
    view.visual->GetObject().SetActive(false);
  }
  strip.GetObject().SetActive(false);
  return wheel;
}

void QuestsWheelView::SetDataFetcher(std::function<std::vector<QuestsWheelViewModel>()> fetch) {
  _fetch = std::move(fetch);
  const std::vector<QuestsWheelViewModel> quests = _fetch();
  GetObject().SetActive(!quests.empty());
  if (!quests.empty()) RollWheel(quests.front());
}

void QuestsWheelView::Update() {
  // The timer restarts from the full interval, so a very long frame causes one roll, not several.
  if ((_timeUntilQuestRefresh -= core::Time::Delta()) > 0) return;
  _timeUntilQuestRefresh = kSecondsToRefreshQuest;
  const std::vector<QuestsWheelViewModel> quests = _fetch();
  if (quests.size() < 2) return;
  // The list may have become shorter since the last roll. With _quest at 4 and three quests left,
  // 5 % 3 gives 2, which is still a valid index.
  _quest = (_quest + 1) % quests.size();
  RollWheel(quests[_quest]);
}

// The next quest pushes the last one out.
void QuestsWheelView::RollWheel(const QuestsWheelViewModel& quest) {
  // _current just counts up, and its remainder picks the panel: first 0 leaves and 1 enters, then
  // 1 leaves and 0 enters. On the first roll the leaving panel is still inactive.
  const QuestWheelView& last = _views[_current % _views.size()];
  const QuestWheelView& next = _views[++_current % _views.size()];
  next.visual->GetObject().SetActive(true);
  Localizer::ApplyLocalization(next.name.Get(), quest.Name);
  next.progress->SetText(core::FormatPositional("{0}/{1}", {quest.Score, quest.TargetScore}));
  // A target of 0 would divide by zero, so at least 1 is used.
  next.bar->value = float(quest.Score) / float(std::max(quest.TargetScore, 1));
  // Both panels move up by the strip's height of 168. Halfway, the old one is at 84 and the new
  // one at -84.
  core::Tween::Run(*this, 0.5f, [out = last.visual, in = next.visual](float progress) {
    out->SetOffset({out->Offset().x, Size.y * progress});
    in->SetOffset({in->Offset().x, Size.y * (progress - 1)});
  }).OnEnd([out = last.visual] { out->GetObject().SetActive(false); });
}

}  // namespace ui
