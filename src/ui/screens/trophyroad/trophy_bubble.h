#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/tween.h"
#include "ui/sound/trophy_road_audio_collection.h"

namespace ui {

class AnimatedButton;
class Image;
class RectTransform;
class Text;

// Shows the player's trophies at their place on the road. The bubble is small at first. It opens for two
// seconds when the road has scrolled to it, and whenever it is touched.
class TrophyRoadTrophyBubble : public core::Behaviour {
 public:
  static TrophyRoadTrophyBubble& Create(RectTransform& cell, std::string_view icon);

  // Places the bubble beside the road, at a height from 0 (the cell's lower edge) to 1. Pass `onTheLeft` if
  // there is a card on the right.
  void HangAt(float completion, bool onTheLeft);

  void SetValue(int32_t trophies);
  void AnimatePopUp(int32_t trophies);

 protected:
  static constexpr float Height = 92;

  Image& Build();
  void SetRestWidth(float width, float labelStart);  // the width while closed, and where the text begins
  virtual std::string FormatTrophyString(int32_t trophies) const;
  virtual void OnTweenComplete() {}  // called once the bubble has closed again

 private:
  void OnTooltipPress();
  void Open();
  void Resize(float width);

  core::Ref<Image> _bubble, _tip;
  core::Ref<Text> _label;
  core::Ref<core::Tween> _openTween;
  float _restWidth = Height, _labelStart = 0;
  int32_t _trophies = -1;
  const TrophyRoadAudioCollection _audio;
};

}  // namespace ui
