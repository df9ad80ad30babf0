#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "engine/core/vector.h"

namespace render {
class Camera;
class SpriteRenderer;
class TextRenderer;
class Texture;
}  // namespace render
namespace video {
class VideoPlayer;
}

namespace presentation {

ENUM(GadsmeAdChannels, int32_t, NoChannel = -1, Channel1 = 1, Channel2, Channel3, Channel4, Channel5,
     Channel6, Channel7, Channel8, Channel9, Channel10, Channel11)
ENUM(GadsmeLogLevel, int32_t, Nothing, Errors, Everything)

// What a board beside the court shows.
struct CourtBoard {
  std::string Words, Picture;  // a sprite's name
  core::Color Light, Dark, Letters = core::Color::White;
};

// A board with its pictures, which are painted when a court first shows the board.
struct PaintedBoard {
  std::shared_ptr<const CourtBoard> Board;
  std::shared_ptr<render::Texture> Ground, Picture;
};

// A surface that the ads library fills. All boards have the same width and height. They are created inactive,
// and have their ad as soon as they are switched on.
class GadsmePlacement final : public core::Behaviour {
 public:
  static constexpr core::Vector2 kSize{4.3f, 1.42f};
  static GadsmePlacement& Create(core::Transform& parent, GadsmeAdChannels channel, bool isVideo);

  GadsmeAdChannels adChannelNumber = GadsmeAdChannels::NoChannel;
  bool isVideo = false;
  std::string PlacementId() const { return std::string(core::Name(adChannelNumber)); }

 protected:
  void OnEnable() override { LoadNewAd(); }
  void Update() override;

 private:
  void LoadNewAd();  // if there is one
  void Load();
  void ShowVideo();
  void OnVideoReady(video::VideoPlayer& player);
  void Show(PaintedBoard& painted);
  void Watch();

  core::Ref<render::SpriteRenderer> _ground, _picture;
  core::Ref<render::TextRenderer> _words;
  int32_t _round = -1;  // the round of ads that it shows
  float _seen = 0;      // seconds; the impression counts once
  bool _hasAd = false;
};

struct GadsmePreferences {
  bool forceSandbox = false;  // ads that nobody pays for
  GadsmeLogLevel LogLevel = GadsmeLogLevel::Errors;
};

// Stands in for the library that sells boards on courts, which exists only for phones. The ads are the game's
// own.
class GadsmeSDK {
 public:
  static void Init(GadsmePreferences preferences, std::vector<std::shared_ptr<const CourtBoard>> boards);
  static void Terminate();
  static bool IsInitialized() { return _round >= 0; }
  static void SetMainCamera(render::Camera* camera);  // through which players see the boards
  static void SetGdprConsent(bool consentGiven) { _consent = consentGiven; }
  static std::optional<bool> GdprConsent() { return _consent; }
  static void RefreshStaticAds();  // shows other ads, except for videos

  static inline core::Event<const GadsmePlacement&> PlacementLoadedEvent, PlacementNoAdEvent,
      AdContentLoadedEvent, ImpressionEvent;

 private:
  friend GadsmePlacement;
  static PaintedBoard* BoardFor(GadsmeAdChannels channel);  // null if there is none
  static void Log(std::string_view what, const GadsmePlacement& placement);

  static inline GadsmePreferences _preferences;
  static inline std::vector<PaintedBoard> _boards;
  static inline std::optional<bool> _consent;  // a real library would choose ads by it
  static inline int32_t _round = -1;           // of ads; −1 while the library doesn't run
};

}  // namespace presentation
