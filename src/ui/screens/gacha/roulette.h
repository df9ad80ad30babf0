#pragma once

#include "engine/core/task.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/gacha/academy_progress.h"
#include "ui/screens/gacha/roulette_row.h"

namespace ui {

class AnimatedButton;
class Group;

// Violet light that turns slowly, behind the academy's screens.
void CreateAcademyGround(theme::Parent screen, float centre);  // `centre`: of the light, from the upper edge

Text& CreateAcademyTitle(theme::Parent parent);

class GachaRouletteView : public CanvasView {
 public:
  static constexpr float RevealSeconds = 2.5f, JackpotSeconds = 3;
  static GachaRouletteView& Create();

  core::Event<> DrawClicked;

  GachaRouletteRowNoveltyPresenter& Row(int32_t tier) const { return *_rows.at(tier - 1); }
  GachaProgressBarPresenter& ProgressBar() const { return *_progressBar; }

  void SetupShardAmounts(int32_t jackpotAmount);
  void SetContentVisibility(bool visible);
  void ShowDrawButton(bool shown);  // lets the player repeat a draw that has failed
  // Shows the prize coming out of its row, in front of everything else.
  void PlayTierPrize(const Services& services, const metagame::GachaPrize& prize);
  bool IsRevealing() const;
  void PlayJackpotAnimation();

 private:
  void Reveal(RectTransform& subject, core::Vector2 from, const theme::Tone& light, float seconds);

  core::Ref<Group> _content;
  std::array<core::Ref<GachaRouletteRowNoveltyPresenter>, kRouletteRows> _rows;
  core::Ref<GachaProgressBarPresenter> _progressBar;
  core::Ref<AnimatedButton> _drawButton;
  core::Ref<Group> _reveal;  // the prize or jackpot, in front of everything else
  core::Ref<Image> _light, _jackpot;
  core::Ref<GachaPrizeCardView> _prizeCard;
  core::Ref<Text> _jackpotTitle, _jackpotAmount;
};

// Animates the result of a draw.
class GachaRouletteAnimationController : public core::Object {
 public:
  GachaRouletteAnimationController(const Services& services, GachaRouletteView& view,
                                   core::CancelToken token);

  core::Task<> FillProgressBar(float levelProgress);
  core::Task<> PlayPrepareAsync(float levelProgress);  // while the request is under way
  core::Task<> PlayAsync(RouletteDraw draw, float spinSpeedMultiplier);

  // For the tutorial. PlayJackpotSpinAsync stops all rows on their arrow, and ResetRouletteAsync closes their
  // doors. The last two then open the rows again, and fill the bar.
  core::Task<> PlayJackpotSpinAsync();
  core::Task<> ResetRouletteAsync();
  core::Task<> TutorialPromotionAsync() { return OpenRows(1, 1, 0.33433333f); }
  core::Task<> TutorialCompletionAsync() { return OpenRows(2, kRouletteRows, 1); }

 private:
  core::Task<> OpenRows(int32_t first, int32_t last, float levelProgress);
  core::Task<> PlayRouletteSpinAnimationsAsync(RouletteDraw draw, float spinSpeedMultiplier);
  core::Task<> PlayRowSpinAnimationAsync(int32_t row, bool promotes, float duration,
                                         float spinSpeedMultiplier);

  const Services _services;
  const core::Ref<GachaRouletteView> _view;
  const core::CancelToken _token;
  const configuration::GachaRouletteNoveltyConfiguration& _times;
  const GachaAudioCollection _audio;
  std::array<std::shared_ptr<GachaRouletteRowPrizeCustomizer>, kRouletteRows> _prizes;
};

// Draws as soon as it is presented, shows the prizes, and closes.
class GachaRouletteViewController : public ViewControllerImplementation<GachaRouletteView> {
 public:
  GachaRouletteViewController(const Services& services, int32_t requestedPulls);

  core::Event<> Closed;

  void Destroy() override;

 protected:
  void Present() override;

 private:
  core::Task<> PresentAsync();
  void OnDrawClicked() { DrawGachaPrize().Forget(); }
  core::Task<> DrawGachaPrize();
  core::Task<> ShowRewards(metagame::DrawGachaPrizesResult drawn, int32_t ticketsBefore);
  void CloseView(std::string_view messageKey = {});

  const Services _services;
  const int32_t _requestedPulls;
  core::CancelSource _leaving;
  const std::shared_ptr<GachaRouletteAnimationController> _animations;
  bool _hasStarted = false, _isDrawing = false, _hasClosed = false;
};

std::shared_ptr<GachaRouletteViewController> CreateGachaRouletteViewController(const Services& services,
                                                                               int32_t requestedPulls);

}  // namespace ui
