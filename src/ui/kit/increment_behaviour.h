#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace ui {

// Makes a value pulse while it counts up: its graphics grow and its text brightens, back and forth.
class IncrementBehaviour : public core::Behaviour {
 public:
  CLONEABLE(IncrementBehaviour)
  static IncrementBehaviour& Of(Text& value);  // returns the text's own, or adds one

  float cycleDuration = 0.3f, scaleFactor = 1.15f, brightnessFactor = 0.25f;
  std::vector<core::Ref<Text>> textGraphics;
  std::vector<core::Ref<Image>> spriteGraphics;

  // The colour or picture at the brightest point of the pulse.
  core::Color AdjustBrightness(core::Color color) const { return Brighter(color, brightnessFactor); }
  std::shared_ptr<render::Texture> AdjustBrightness(const render::Texture& picture) const;

  void StartPlaying();
  void StopPlaying();

 protected:
  void LateUpdate() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  struct Initial {
    core::Ref<Graphic> graphic;
    core::Vector3 scale;
    core::Color color;
    bool shines;
  };
  static core::Color Brighter(core::Color color, float by);
  float Strength() const;  // of the pulse now, from 0 to 1
  void Show(const Initial& initial, float strength) const;

  std::vector<Initial> _initialState;
  float _timeElapsed = 0;
  bool _playing = false;
};

}  // namespace ui
