#pragma once

#include "assets/characters/look.h"
#include "engine/core/event.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

// Champions who rush past during the search. The opponent who is found stays.
class OpponentReel : public core::Behaviour {
 public:
  // Two pictures follow each other downwards. The last one comes to rest in the parent's middle.
  static constexpr core::Vector2 Size{800, 760};
  static constexpr ModelPicture::Framing Whole{-0.05f, 2.05f};
  static OpponentReel& Create(theme::Parent parent);

  core::Event<> Landed;

  void SetPool(std::vector<assets::Look> pool);
  void Show(const assets::Look& opponent);  // at once, as large as the player, without a search
  void Stop(const assets::Look& opponent);  // the next picture is the opponent, and stays

 protected:
  void Update() override;

 private:
  // Heights of a picture above the point at which it vanishes, in layout units: where it appears, and in the
  // middle.
  static constexpr float Top = 1520, Center = 760;
  struct Portrait {
    core::Ref<CharacterPicture> Picture;
    float Height = 0;
  };
  void ShowNext(Portrait& portrait);
  void Place(const Portrait& portrait);
  void Land(Portrait& winner);

  std::array<Portrait, 2> _portraits;
  std::vector<assets::Look> _pool;
  size_t _next = 0;
  std::optional<assets::Look> _opponent;
  bool _isRunning = true;
};

}  // namespace ui
