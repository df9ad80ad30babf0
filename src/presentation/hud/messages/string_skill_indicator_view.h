/*
 * Reduces the seven calls of the indicator interface to four messages: a critical hit, a quick
 * catch, a long catch, and one for catches named after a stroke type.
 */
#pragma once

#include "engine/core/behaviour.h"
#include "presentation/hud/messages/message_views.h"

namespace ui {
struct Fill;
class Text;
}  // namespace ui

namespace presentation {

class WordAnimation;

class StringSkillIndicatorView : public core::Behaviour, public IStringSkillIndicatorView {
 public:
  // Read whenever a word is shown, so a change takes effect from the next word on.
  bool isOpponent = false;

  void PlayCritical() override;
  void PlayQuickCatchAnimation() override;
  void PlayLongCatchAnimation() override;
  void PlayBackhandCatchAnimation() override { PlayGreatCatch(); }
  void PlayForehandCatchAnimation() override { PlayGreatCatch(); }
  void PlayVolleyCatchAnimation() override { PlayGreatCatch(); }
  void PlayServeCatchAnimation() override { PlayGreatCatch(); }

 private:
  friend class GameplayAssetsFactory;
  void PlayGreatCatch();
  void Show(std::string_view key, const ui::Fill& colors);

  core::Ref<ui::Text> _strokeTypeLabel;
  core::Ref<WordAnimation> _animation;
};

}  // namespace presentation
