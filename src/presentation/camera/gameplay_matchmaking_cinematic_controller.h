/*
 * Pairs each of two images with the controller that fills it, and starts both together. The two
 * public setups differ only in the side they pass to the shared static one, so a change there
 * applies to both players.
 */
#pragma once

#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace ui {
class Image;
}

namespace presentation {

class CharacterGameplayVisual;
class CharacterMatchmakingCinematicController;

// Shows two players side by side before their match, each in an image.
class GameplayMatchmakingCinematicController {
 public:
  GameplayMatchmakingCinematicController(ui::Image& imageA, ui::Image& imageB)
      : _a{&imageA, nullptr}, _b{&imageB, nullptr} {}

  using Controller = CharacterMatchmakingCinematicController;
  void SetupCharacterA(CharacterGameplayVisual& character, core::Vector2 screenPosition,
                       Controller& controller) {
    SetupCharacter(_a, character, screenPosition, controller);
  }
  void SetupCharacterB(CharacterGameplayVisual& character, core::Vector2 screenPosition,
                       Controller& controller) {
    SetupCharacter(_b, character, screenPosition, controller);
  }
  void Play();

 private:
  // The image is given at construction, but the controller stays null until the side's setup. Play
  // uses both controllers, so both sides must be set up before it.
  struct Side {
    core::Ref<ui::Image> image;
    core::Ref<Controller> controller;
  };
  static void SetupCharacter(Side& side, CharacterGameplayVisual& character, core::Vector2 screenPosition,
                             Controller& controller);

  Side _a, _b;
};

}  // namespace presentation
