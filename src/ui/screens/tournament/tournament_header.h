#pragma once

#include "metagame/model/leagues/tournament.h"
#include "ui/screens/tournament/tournament_assets.h"
#include "ui/theme/widgets.h"

namespace ui {

class CharacterPicture;
class RectMask;

// A tournament's name: its own picture, or a small one with words beside it.
class TournamentLogoView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{640, 180};
  static TournamentLogoView& Create(theme::Parent parent,
                                    TournamentPlace place = TournamentPlace::NoOverride);

  void SetCustomization(const TournamentAssets& assets);
  void SetOutline(core::Color color);  // of the text, instead of the usual one

 private:
  TournamentPlace _place{};
  core::Ref<RectTransform> _body;
  core::Ref<Image> _picture, _smallLogo;
  core::Ref<Text> _firstLine, _lastLine;
};

// A tournament's rounds as steps, with their dates. The active round stands out.
class TournamentTimelineView : public core::Behaviour {
 public:
  enum class FlagType : uint8_t { None, EntryOver, NotQualified, NotQualified2, Finished };
  static constexpr float Height = 110;
  static TournamentTimelineView& Create(theme::Parent parent);

  // A step for each kind of round; several rounds of one kind share it.
  void Setup(const metagame::Tournament& tournament);
  void SetCustomization(const TournamentAssets& assets);
  void SetActiveRound(metagame::TournamentRoundType type);
  void SetFlag(FlagType flag);  // marks the step at which the tournament ended for the player

 private:
  struct Step {
    metagame::TournamentRoundType type;
    core::Ref<Image> plate, marker;
    core::Ref<Text> name, period;
  };
  void Paint();

  std::vector<Step> _steps;
  core::Ref<Image> _flagPill;
  TournamentAssets _assets;
  metagame::TournamentRoundType _active = metagame::TournamentRoundType::Qualification;
  FlagType _flag = FlagType::None;
  bool _isFootball = false;
};

// The upper part of a tournament's screens. Fills its parent.
class TournamentHeaderView : public core::Behaviour {
 public:
  static constexpr float Height = 700, LeastHeight = 584;
  static TournamentHeaderView& Create(theme::Parent parent,
                                      TournamentPlace place = TournamentPlace::NoOverride);

  TournamentTimelineView& Timeline() const { return *_timeline; }
  void SetCustomization(const Services& services, const TournamentAssets& assets);
  void SetActive(bool active);  // false: the tournament goes on without the player

 private:
  void PlacePictures();

  TournamentPlace _place{};
  std::optional<TournamentAssets::Area> _overlayArea, _characterArea;
  core::Ref<Image> _ground, _picture, _overlay, _glow, _characterImage, _shade;
  core::Ref<RectMask> _characterFade;
  core::Ref<CharacterPicture> _character;
  core::Ref<TournamentLogoView> _logo;
  core::Ref<TournamentTimelineView> _timeline;
};

}  // namespace ui
