/*
 * Plays the part of an ad service with boards painted on the spot. GadsmeSDK holds the boards and
 * a round number; each placement compares its own round with that number in Update, loads when
 * they differ, and reports the result through the SDK's events. A board's textures are painted
 * when it is first shown and then kept with it. After loading, Watch adds up the time in view and
 * reports one impression per load. Placements do nothing until the SDK is initialized.
 */
#include "presentation/boards/gadsme_sdk.h"

#include "engine/core/fields.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/text.h"
#include "engine/ui/drawing.h"
#include "engine/ui/sprite.h"
#include "engine/video/video_player.h"
#include "foundation/client/quality_wrapper.h"

// Letters is the one field that a board's data may leave out.
FIELDS(presentation::CourtBoard, {"Words", &R::Words}, {"Picture", &R::Picture}, {"Light", &R::Light},
       {"Dark", &R::Dark}, {"Letters", &R::Letters, json::Optional})

namespace presentation {

using core::Color;
using core::SceneObject;

namespace {

core::Ref<render::Camera>& MainCamera() {
  static core::Ref<render::Camera> camera;
  return camera;
}

// Creates a texture for objects in the world. `at` returns a pixel, counted from the bottom left. Its colours
// are multiplied by alpha, as in sprites; those of the texture aren't.
std::shared_ptr<render::Texture> TextureOf(int width, int height,
                                           const std::function<std::array<uint8_t, 4>(int x, int y)>& at) {
  auto texture = std::make_shared<render::Texture>(width, height);
  texture->filter = render::Filter::Smooth;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const auto [r, g, b, a] = at(x, y);
      // Dividing by alpha undoes the multiplication: red 100 at alpha 200 becomes 0.5. The lower
      // bound of 1 keeps clear pixels from dividing by zero.
      const float alpha = std::max(1.f, float(a));
      texture->SetPixel(x, y, {float(r) / alpha, float(g) / alpha, float(b) / alpha, float(a) / 255});
    }
  return texture;
}

std::shared_ptr<render::Texture> PaintGround(const CourtBoard& board) {
  constexpr int width = 256, height = 84;
  ui::Drawing drawing(width, height, {0, 0, width, height});
  drawing.Paint("M0 0H256V84H0Z", {board.Light, board.Dark});
  for (const int x : {150, 176, 202, 228})
    drawing.Push({float(x), 0}).Paint("M0 84L34 0H48L14 84Z", Color::White, 0.08f).Pop();
  return TextureOf(width, height,
                   [&](int x, int y) { return drawing.Pixels()[size_t((height - 1 - y) * width + x)]; });
}

std::shared_ptr<render::Texture> PaintPicture(std::string_view name) {
  const auto sprite = ui::Sprites::Find(name);
  const ui::Picture picture = sprite ? sprite->ForWidth(110) : ui::Picture();
  // A name without a sprite gives no texture, and the board then has none for its picture.
  if (!picture.texture) return nullptr;
  const auto pixels = [](float share, int whole) { return core::RoundToInt32(share * float(whole)); };
  const render::Texture& page = *picture.texture;
  // The part is given as shares of the page: 0.25 of a page 1024 wide starts at pixel 256.
  const int left = pixels(picture.part.x, page.Width()), bottom = pixels(picture.part.y, page.Height());
  const std::span<const std::byte> bytes = page.Bytes();
  return TextureOf(pixels(picture.part.width, page.Width()), pixels(picture.part.height, page.Height()),
                   [&](int x, int y) {
                     std::array<uint8_t, 4> pixel;
                     // Each pixel takes four bytes, and rows are counted over the whole page's
                     // width, not over the part's.
                     std::memcpy(pixel.data(), &bytes[size_t((bottom + y) * page.Width() + left + x) * 4], 4);
                     return pixel;
                   });
}

}  // namespace

void GadsmeSDK::Init(GadsmePreferences preferences, std::vector<std::shared_ptr<const CourtBoard>> boards) {
  _preferences = preferences;
  _boards.clear();
  // Only the board is set here; its textures stay empty until Show needs them.
  for (auto& board : boards) _boards.push_back({std::move(board)});
  ++_round;  // boards on display change, too
}

void GadsmeSDK::Terminate() {
  _boards.clear();
  _consent.reset();
  // Init raises this to 0, so rounds start afresh after a Terminate.
  _round = -1;
}

void GadsmeSDK::SetMainCamera(render::Camera* camera) { MainCamera() = camera; }

void GadsmeSDK::RefreshStaticAds() {
  if (IsInitialized()) ++_round;
}

PaintedBoard* GadsmeSDK::BoardFor(GadsmeAdChannels channel) {
  // Each round moves every channel on by one board. With 4 boards, channel 6 in round 1 shows
  // board 7 % 4 = 3, and in round 2 board 0. A single board stays the same through all rounds.
  return _boards.empty() ? nullptr : &_boards[size_t(int32_t(channel) + _round) % _boards.size()];
}

void GadsmeSDK::Log(std::string_view what, const GadsmePlacement& placement) {
  if (_preferences.LogLevel == GadsmeLogLevel::Everything)
    logging::Information("Court board {channel}: {what}", {placement.PlacementId(), what});
}

GadsmePlacement& GadsmePlacement::Create(core::Transform& parent, GadsmeAdChannels channel, bool isVideo) {
  SceneObject& object = SceneObject::Create(isVideo ? "Video" : "Board", &parent);
  // Switched off while it is being put together; the new placement stays inactive until other code
  // turns it on.
  object.SetActive(false);
  const auto part = [&](const char* name, float x, float before) -> SceneObject& {
    SceneObject& piece = SceneObject::Create(name, &object.GetTransform());
    // Picture and words lie 0.02 in front of the ground, so they don't share its plane.
    piece.GetTransform().SetLocalPosition({x, 0, -before});
    return piece;
  };
  auto& placement = object.Add<GadsmePlacement>();
  placement.adChannelNumber = channel;
  placement.isVideo = isVideo;
  auto& ground = part("Ground", 0, 0).Add<render::SpriteRenderer>();
  ground.size = kSize;
  constexpr float calm = 0.82f;  // nothing may draw the eyes off the ball
  ground.color = {calm, calm, calm, 1};
  placement._ground = &ground;
  // A video placement has no picture or words, so Show must not be called for it.
  if (isVideo) return placement;
  auto& picture = part("Picture", -1.52f, 0.02f).Add<render::SpriteRenderer>();
  picture.size = {1.05f, 1.05f};
  picture.sortingOrder = 1;
  placement._picture = &picture;
  auto& words = part("Words", 0.5f, 0.02f).Add<render::TextRenderer>();
  words.sortingOrder = 1;
  placement._words = &words;
  return placement;
}

void GadsmePlacement::Update() {
  LoadNewAd();
  if (_hasAd && GadsmeSDK::IsInitialized()) Watch();
}

void GadsmePlacement::LoadNewAd() {
  if (!GadsmeSDK::IsInitialized()) return;
  // Pictures load again in each new round. A video loads just once, even if it was refused, since
  // ShowVideo adds another player each time it is called.
  if (_round < 0 || (!isVideo && _round != GadsmeSDK::_round)) Load();
}

void GadsmePlacement::Load() {
  // The round is noted before the outcome is known, so a placement without an ad doesn't try again
  // on each Update. Resetting _seen lets the new ad count as seen in its turn.
  _round = GadsmeSDK::_round;
  _seen = 0;
  PaintedBoard* board = GadsmeSDK::BoardFor(adChannelNumber);
  _hasAd = isVideo ? foundation::QualityWrapper::EnableVideo() : board != nullptr;
  GadsmeSDK::Log(_hasAd ? "filled" : "no ad", *this);
  // Leaving here also guards *board below, which is null when there are no boards.
  if (!_hasAd) return GadsmeSDK::PlacementNoAdEvent(*this);
  isVideo ? ShowVideo() : Show(*board);
  GadsmeSDK::AdContentLoadedEvent(*this);
  GadsmeSDK::PlacementLoadedEvent(*this);
}

void GadsmePlacement::ShowVideo() {
  auto& clip = GetObject().Add<video::VideoPlayer>();
  // The handler is added before Prepare, so that it can't miss the completion.
  clip.PrepareCompleted.Add<&GadsmePlacement::OnVideoReady>(this);
  clip.source = core::Folders::Content() / "videos" / "rally.mp4";
  clip.Prepare();
}

void GadsmePlacement::OnVideoReady(video::VideoPlayer& player) {
  // The video's size is known only once it is prepared. The player draws into the same texture
  // that the ground shows.
  _ground->texture = player.texture = std::make_shared<render::Texture>(player.Width(), player.Height());
  player.Play();
}

void GadsmePlacement::Show(PaintedBoard& painted) {
  const CourtBoard& board = *painted.Board;
  // Painting happens once per board; channels and rounds that show it later share the textures.
  if (!painted.Ground) {
    painted.Ground = PaintGround(board);
    painted.Picture = PaintPicture(board.Picture);
  }
  _ground->texture = painted.Ground;
  _picture->texture = painted.Picture;
  _words->text = board.Words;
  _words->color = board.Letters;
  constexpr float room = 2.75f, tallest = 0.95f;
  // The words are measured at size 1 and then scaled to fit: a width of 5 gives 2.75 / 5 = 0.55,
  // while a width of 2 would give 1.375 and is held at 0.95. The lower bound covers empty text.
  _words->size = 1;
  _words->size = std::min(tallest, room / std::max(0.01f, _words->Measure().x));
}

// Counts the ad as seen once it has been in the picture for a second.
void GadsmePlacement::Watch() {
  constexpr float enough = 1;
  // Once the second is full, nothing more is counted until the next Load, so the event comes once.
  if (_seen >= enough) return;
  const render::Camera* camera = MainCamera() ? MainCamera().Get() : render::Camera::Main();
  if (!camera) return;
  const core::Vector3 place = camera->WorldToViewport(GetTransform().Position());
  // Only the board's centre is tested, and a z of 0 or less means that it lies behind the camera.
  // Time out of view isn't counted but doesn't reset the sum, so two half seconds are enough.
  if (place.z <= 0 || !core::Rect{0, 0, 1, 1}.Contains({place.x, place.y})) return;
  // Unscaled time counts real seconds, even when the game runs slowed down.
  _seen += float(core::Time::UnscaledDelta());
  if (_seen < enough) return;
  GadsmeSDK::Log("seen", *this);
  GadsmeSDK::ImpressionEvent(*this);
}

}  // namespace presentation
