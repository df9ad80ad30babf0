/*
 * Builds a tilted plate with a word on it, hidden until Show dresses it in the given tone, fits
 * its width to the word and slams it down. Each Show restarts the animation, and the object turns
 * itself off at the end.
 */
#include "presentation/hud/messages/verdict_stamp.h"

#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "presentation/camera/official_review_camera.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace presentation {

using core::Vector3;

namespace theme = ui::theme;

namespace {
constexpr float kHeight = 224, kLeast = 400, kMost = 900, kBesideWord = 78;
constexpr float kBelowCard = 74;  // so the mark's lower end, where the line may lie, stays in sight
}  // namespace

VerdictStamp& VerdictStamp::Create(core::Transform& parent) {
  ui::RectTransform& place = ui::RectTransform::Create("VerdictStamp", &parent);
  // The plate's middle lies 74 below the card's lower edge. With half its height being 112, it
  // overlaps the card by about 38.
  place.SetOffset({0, -OfficialReviewCameraView::Size / 2 - kBelowCard});
  place.SetLocalRotation(core::Quaternion::Euler(0, 0, 7));
  place.GetObject().Add<ui::Group>().takesTouches = false;
  auto& stamp = place.GetObject().Add<VerdictStamp>();
  stamp._plate = &theme::CreatePanel(place, {});
  auto& frame = theme::CreatePanel(
      *stamp._plate, {}, ui::Surface(core::Color::Clear, 30).Border(5, core::Color::White.WithAlpha(0.55f)));
  frame.GetRect().Fill(25, 25, 25, 25);
  stamp._word = &theme::CreateText(*stamp._plate, "");
  stamp._word->GetRect().Fill(40, 0, 40, 0);
  place.GetObject().SetActive(false);
  return stamp;
}

void VerdictStamp::Show(const ui::LocalizedString& word, const theme::Tone& tone,
                        std::function<void()> landed) {
  constexpr float come = 0.12f, rest = 1, go = 0.25f, from = 1.8f;
  theme::Lettering letters = theme::Caption(tone, 188);
  letters.style.leastScale = 0.4f;
  letters.look.outline = 11;
  theme::Dress(*_word, letters);
  ui::Localizer::ApplyLocalization(_word.Get(), word);
  // Measured after the new letters and text are set, or the width would suit the previous word. A
  // word 200 wide gets 400 instead of 356, one of 500 gets 656, and one of 800 stops at 900.
  const float width = core::Clamp(_word->Measure().x + 2 * kBesideWord, kLeast, kMost);
  _plate->GetRect().SetSize({width, kHeight});
  _plate->surface = ui::Surface(tone.Fill(), 52).Border(11).Base(12, tone.foot).Gloss(0.22f).Shadow(18, 18);

  GetObject().SetActive(true);
  // An earlier sequence left running would fade and hide the new word.
  if (_running) _running->Kill();
  auto& group = *GetObject().Get<ui::Group>();
  group.alpha = 0;
  GetTransform().SetLocalScale(Vector3::One * from);
  // The plate shrinks from 1.8 to full size in 0.12 s and is opaque halfway through. `landed` runs
  // at that moment of impact, the fade starts at 1.12 s and the object goes inactive at about 1.37
  // s.
  _running = &core::Sequence::Create(*this)
                  .Append(core::TweenLocalScale(GetTransform(), Vector3::One, come).Eased(core::Ease::InQuad))
                  .Join(core::TweenTo(group, group.alpha, 1, come / 2))
                  .Call(std::move(landed))
                  .Insert(come + rest, core::TweenTo(group, group.alpha, 0, go))
                  .OnEnd([this] { GetObject().SetActive(false); });
}

}  // namespace presentation
