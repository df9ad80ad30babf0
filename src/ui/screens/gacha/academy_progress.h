#pragma once

#include "engine/ui/painter.h"
#include "ui/framework/client_services.h"
#include "ui/screens/gacha/pull_rules.h"
#include "ui/theme/widgets.h"

namespace core {
class Sequence;
class Tween;
}  // namespace core

namespace ui {

// Makes the highlighted parts of a text, such as numbers in another colour, swell once.
class TextHighlightPop : public core::Behaviour, public MeshEffect {
 public:
  static void Play(Text& text, float duration);
  static void Stop(Text& text);

  void ModifyMesh(std::span<Quad> letters) override;

 protected:
  void Awake() override;
  void OnDestroy() override;

 private:
  core::Ref<Text> _text;
  float _scale = 1;
};

// The player's progress towards the jackpot at the bar's end.
class GachaProgressBarPresenter : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{982, 128};
  static constexpr float FillSeconds = 0.6f;
  static GachaProgressBarPresenter& Create(theme::Parent parent);

  void SetupShardAmounts(int32_t jackpotAmount);
  void SetChecked();                               // a tick instead of the jackpot's amount
  core::Tween& GetFillTween(float levelProgress);  // stops an earlier fill animation
  Image& Jackpot() const { return *_jackpot; }

 private:
  core::Ref<Bar> _progressBar;
  core::Ref<Image> _jackpot, _check;
  core::Ref<Text> _amount;
  core::Ref<core::Tween> _fillAnimation;
};

// A bar that counts the pulls up to the next promised shards. Play() animates new pulls one by one.
class AcademyShardProgressView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1045, 200};
  static AcademyShardProgressView& Create(theme::Parent parent);
  static float Fraction(int32_t filled, int32_t maxDraws);  // the filled share of the bar

  void SetProgress(int32_t filled, int32_t maxDraws);
  void SetReward(int32_t amount, std::shared_ptr<Sprite> shard);  // null: no picture
  void Play(const std::vector<AcademyShardBarSteps::Step>& steps, std::function<void()> onPull,
            std::function<void()> onComplete);
  void CompleteAnimation();  // jumps to the end
  bool IsPlaying() const { return _sequence != nullptr; }

 private:
  void SetFillFraction(float fraction);
  void RenderLabel(bool complete);
  core::Tween& MoveFill(float from, float to, float seconds);
  void AppendFill(core::Sequence& sequence, const AcademyShardBarSteps::Step& step);
  void AppendReward(core::Sequence& sequence, const AcademyShardBarSteps::Step& step);
  void TickPull();
  void LightEdge(bool isLit);
  void Flash(float from, float to);
  void WinShard();
  void ResetEffects();

  core::Ref<RectTransform> _track;
  core::Ref<Image> _fill, _edge, _flash, _shard, _glow, _badge;
  std::vector<core::Ref<Image>> _dividers;
  core::Ref<Text> _nextShards, _reward, _amount;
  core::Ref<core::Sequence> _sequence;
  std::function<void()> _onPull;
  int32_t _maxDraws = 1, _filled = 0, _rewardAmount = 0;
  bool _skipping = false;
};

}  // namespace ui
