/*
 * Gives each of the two sides a picture to draw into and a controller that draws it, then fades
 * both images in while the controllers play. Both setups have to come before Play.
 */
#include "presentation/camera/gameplay_matchmaking_cinematic_controller.h"

#include "engine/core/tween.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"
#include "engine/ui/image.h"
#include "presentation/camera/character_matchmaking_cinematic_controller.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

void GameplayMatchmakingCinematicController::SetupCharacter(Side& side, CharacterGameplayVisual& character,
                                                            core::Vector2 screenPosition,
                                                            Controller& controller) {
  constexpr int samples = 4;
  const core::Vector2 size = side.image->GetRect().Size();
  const int width = render::Screen::Width();
  // The picture is as wide as the screen and has the shape of the image. With a screen of 1000
  // pixels and an image of 400 by 800, it is 1000 by 2000. The two lower bounds keep an empty
  // rectangle from dividing by zero or giving no rows.
  const auto picture = std::make_shared<render::RenderTarget>(
      width, std::max(1, int(float(width) * size.y / std::max(size.x, 1.f))), render::Format::Rgba8, true,
      samples);
  side.image->texture = picture;
  side.controller = &controller;
  controller.SetCharacter(character);
  controller.SetRenderTexture(picture);
  controller.SetScreenPosition(screenPosition);
}

void GameplayMatchmakingCinematicController::Play() {
  constexpr float seconds = 0.2f;
  for (const Side* side : {&_a, &_b}) {
    side->image->color = core::Color::White.WithAlpha(0);
    core::TweenTo(*side->image, side->image->color.a, 1, seconds);
  }
  _a.controller->Play();
  _b.controller->PlayReversed();
}

}  // namespace presentation
