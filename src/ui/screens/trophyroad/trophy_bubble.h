#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/tween.h"
#include "ui/sound/trophy_road_audio_collection.h"

namespace ui {

class AnimatedButton;
class Image;
class RectTransform;
class Text;

// Shows the player's trophies where he stands on the road. It rests as a stub, and opens for two seconds: when the
// road has come to him, and whenever it is touched.
class TrophyRoadTrophyBubble : public core::Behaviour {
 public:
  static TrophyRoadTrophyBubble& Create(RectTransform& cell);

  // At so much of the way that the cell shows: beside it on the right or, where a card lies there, on the left.
  void HangAt(float completion, bool onTheLeft);

  void SetValue(int32_t trophies);
  void AnimatePopUp(int32_t trophies);

 protected:
  static constexpr float Height = 92;

  Image& Build();
  void SetRestWidth(float width, float labelStart);  // what lies before the label always shows
  virtual std::string FormatTrophyString(int32_t trophies) const;
  virtual void OnTweenComplete() {}  // it has shrunk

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
