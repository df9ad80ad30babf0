#include "ui/screens/trophyroad/road_style.h"

#include "assets/factories/trophy_road_assets.h"
#include "engine/core/format.h"
#include "engine/ui/canvas.h"
#include "engine/ui/drawing.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/trophyroad/road_layout.h"

namespace ui {

using core::Color;
using metagame::TrophyRoadMarkerState;
using theme::Rgb;
using theme::Tone;

namespace {

class TourStripes : public Visual {
 public:
  CLONEABLE(TourStripes)
  TourStripes() { takesTouches = false; }

 protected:
  void Paint(Painter& painter) override {
    constexpr float width = 90, lean = 500;
    static const Surface stripe = Surface(Color::White.WithAlpha(0.16f)).Slant(lean, lean);
    const core::Rect area = Area();
    painter.PushClip(area);
    for (float x = area.x - lean; x < area.XMax(); x += 2 * width)
      painter.Draw({x, area.y, width, area.height}, stripe, color);
    painter.PopClip();
  }
};

// Large, faint emblems along the right side of the ground, where no markers stand, placed from the top down.
class TourEmblems : public Visual {
 public:
  CLONEABLE(TourEmblems)
  TourEmblems() { takesTouches = false; }
  std::shared_ptr<Sprite> emblem;

 protected:
  void Paint(Painter& painter) override {
    struct Place {
      float fromRight, above, size;
      bool isDark;
    };
    static constexpr std::array<Place, 7> places{{{110, 230, 280, false},
                                                  {250, 470, 210, true},
                                                  {70, 650, 230, true},
                                                  {215, 890, 300, false},
                                                  {60, 1120, 200, false},
                                                  {240, 1330, 240, true},
                                                  {90, 1560, 190, true}}};
    constexpr float round = 1640;
    if (!emblem) return;
    const core::Rect area = Area();
    painter.PushClip(area);
    for (float from = 0; from < area.height; from += round)
      for (const auto& [fromRight, above, size, isDark] : places) {
        const core::Rect box{area.XMax() - fromRight - size / 2, area.YMax() - from - above - size / 2, size,
                             size};
        if (box.YMax() > area.y && !painter.IsClippedAway(box))
          painter.Draw(box, *emblem, Fill((isDark ? theme::Night : Color::White).WithAlpha(0.17f)),
                       Painter::Fit::Keep);
      }
    painter.PopClip();
  }
};

// Paints spectators in rows, one behind the other. `place` returns the position of a spectator's head.
void PaintCrowd(Drawing& d, int rows, float width, float size, const Color& night,
                core::Vector2 (*place)(int row, float x), float from = 0, float to = 1125) {
  const std::array people{Rgb(0xFFD98A), Rgb(0xF2F5FF), Rgb(0xFF8A70), Rgb(0x8FD0FF), Rgb(0xC49A7A)};
  uint32_t seat = 7;
  for (int row = 0; row < rows; ++row)
    for (float x = from + (row % 2 ? 0.f : std::floor(width / 2)); x <= to; x += width) {
      seat = seat * 1664525u + 1013904223u;
      if (seat >> 29 == 0) continue;  // an empty seat
      const core::Vector2 head = place(row, x);
      const Color person = core::Lerp(people[(seat >> 20) % people.size()], night, 0.25f);
      d.Paint(Path().Circle(head + core::Vector2{0, 20 * size}, 17 * size), core::Lerp(person, night, 0.4f));
      d.Paint(Path().Circle(head, 11 * size), person);
    }
}

}  // namespace

Image& CreateTourGround(theme::Parent parent, const Surface& surface) {
  Image& ground = theme::CreatePanel(parent, {}, surface);
  ground.GetRect().Fill();
  ground.GetObject().Add<TourStripes>();
  return ground;
}

void SetTourEmblems(Image& ground, const TrophyRoadTour& tour) {
  auto* emblems = ground.GetObject().GetInChildren<TourEmblems>(core::Including::Inactive);
  if (!emblems) {
    RectTransform& rect = RectTransform::Create("Emblems", &ground.GetTransform());
    rect.Fill();
    emblems = &rect.GetObject().Add<TourEmblems>();
  }
  emblems->emblem = TourLogo(tour);
}

core::Connection FollowSeasonLook(const Services& services, std::function<void(const TourLook&)> show) {
  const auto season = services->Caches->TrophyRoadCache->CurrentGrandTourSeason();
  if (!season || !season->GrandTourSeasonAssets || season->GrandTourSeasonAssets->IsBundleEmpty()) return {};
  return assets::TrophyRoadAssetsFactory(services->AssetBundleLibrary)
      .GetGrandTourAssets(*season->GrandTourSeasonAssets)
      ->ApplyToCallback([show = std::move(show)](const TourLook& look) {
        if (look) show(look);
      });
}

Tone ToneOf(const TourLook& look) { return {look->Light, look->Dark, theme::Night, theme::Navy}; }

Tone TourTone(const TrophyRoadTour& tour, bool locked) {
  if (locked || !tour.Assets) return {Rgb(0x8FA0BF), Rgb(0x4A5B7E), theme::Night, theme::Navy};
  return ToneOf(tour.Assets);
}

std::shared_ptr<Sprite> TourLogo(const TrophyRoadTour& tour) {
  return Sprites::Find(tour.Assets ? tour.Assets->Logo : "trophy");
}

Image& CreateTourLogo(theme::Parent parent, float size) {
  Image& disc = theme::CreatePanel(parent, {size, size});
  theme::CreateIcon(disc, "", size * 0.64f);
  return disc;
}

void SetTourLogo(Image& logo, const TrophyRoadTour& tour, bool locked) {
  const float size = logo.GetRect().Size().x;
  logo.surface = Surface(TourTone(tour, locked).Fill(), size / 2).Border(size / 19);
  theme::IconOf(logo).sprite = TourLogo(tour);
}

// Returns the name of a picture that is painted in the tone's first two colours.
static std::string NameIn(const Tone& tone, std::string_view picture) {
  return std::string(picture) + "_" + tone.light.Hex() + tone.dark.Hex();
}

std::shared_ptr<Sprite> CreateTourPhoto(const Tone& tone) {
  return Sprites::FindOrMake(NameIn(tone, "TourPhoto"), TourPhotoSize, [tone](Drawing& d) {
    const Color night = core::Lerp(tone.dark, theme::Night, 0.6f);
    d.Push({-792.5f, -490});
    d.Paint("M620 290H1125V690H480Z", core::Lerp(tone.light, tone.dark, 0.7f));
    d.Paint("M620 290H1125V474H555Z", {core::Lerp(tone.dark, theme::Night, 0.3f), night});
    PaintCrowd(d, 5, 30, 0.7f, night, [](int row, float x) {
      const float y = 310 + 33 * float(row), edge = 632 - 0.35f * (y - 290);
      return core::Vector2{edge + x, y};
    });
    d.Paint("M564 462H1125V500H550Z", {tone.light, core::Lerp(tone.dark, theme::Night, 0.25f)});
    d.Paint("M564 462H1125V467H562Z", Color::White.WithAlpha(0.8f));
    d.Paint("M706 528H1004L1125 668V690H556Z", tone.dark);
    d.Line("M706 528H1004L1140 690M706 528L556 690M738 528L616 690M972 528L1082 690M716 556H994M855 556V640",
           5, Color::White);
    d.Paint("M622 588H1088V636H622Z", theme::Night.WithAlpha(0.35f));
    for (float x = 634; x < 1088; x += 13)
      d.Line(Path().MoveTo({x, 590}).LineTo({x, 636}), 1.5f, Color::White.WithAlpha(0.3f));
    for (float y = 601; y < 636; y += 12)
      d.Line(Path().MoveTo({622, y}).LineTo({1088, y}), 1.5f, Color::White.WithAlpha(0.3f));
    d.Line("M622 588H1088", 8, Color::White);
    d.Line("M622 582V642M1088 582V642", 8, theme::Navy);
    d.Paint("M600 290H634L494 690H460Z", Color::White);
    d.Pop();
  });
}

void CreateTourScene(theme::Parent parent, const Tone& tone, float top) {
  // Only as wide as the window: phones would enlarge the middle of a wider picture, and so blur it.
  const core::Vector2 size{std::clamp(Canvas::ScreenSize().x, 1125.f, 2940.f), 1240};
  const Color wall = core::Lerp(tone.dark, theme::Night, 0.25f),
              ground = core::Lerp(tone.dark, theme::Night, 0.1f);
  const auto addStrip = [&](float from, float to, const Fill& fill) {
    RectTransform& strip = theme::CreatePanel(parent, {}, Surface(fill)).GetRect();
    strip.SetAnchors({0, 0.5f}, {1, 0.5f});
    strip.SetOffsets({0, top - to}, {0, top - from});
  };
  addStrip(430, 520, {tone.light, wall});
  addStrip(430, 438, Color::White.WithAlpha(0.8f));
  addStrip(520, size.y, {ground, wall});
  Image& scene = theme::Place(theme::CreateIcon(parent, ""), {0, top - size.y / 2}, size);
  const std::string name = NameIn(tone, "TourScene" + std::to_string(int(size.x)));
  scene.sprite = Sprites::FindOrMake(name, size, [tone, wall, ground](Drawing& d) {
    const Color night = core::Lerp(tone.dark, theme::Night, 0.55f);
    constexpr float left = -907, right = 2031;  // wide windows show more than a phone's 0 to 1125
    d.Push({-562.5f, -620});
    d.Paint("M-907 470Q562 -350 2031 470Z", {core::Lerp(tone.dark, theme::Night, 0.3f), night});
    PaintCrowd(
        d, 7, 45, 1, night,
        [](int row, float x) {
          const float side = x / 562.5f - 1;
          return core::Vector2{x, 95 + 60 * side * side * (1 - float(row) / 7) + 47 * float(row)};
        },
        left, right);
    d.Paint("M-907 430H2031V520H-907Z", {tone.light, wall});
    d.Paint("M-907 430H2031V438H-907Z", Color::White.WithAlpha(0.8f));
    d.Paint("M-907 520H2031V1240H-907Z", {ground, wall});
    d.Paint("M330 575H795L1190 1240H-65Z", {core::Lerp(tone.light, tone.dark, 0.35f), tone.dark});
    d.Line("M330 575H795M330 575L-65 1240M795 575L1190 1240M370 575L30 1240M755 575L1095 1240", 8,
           Color::White);
    d.Line("M345 625H780M562 625V1010M132 1010H993", 8, Color::White);
    d.Paint("M215 690H910V790H215Z", theme::Night.WithAlpha(0.3f));
    for (float x = 235; x < 910; x += 20)
      d.Line(Path().MoveTo({x, 690}).LineTo({x, 790}), 2, Color::White.WithAlpha(0.25f));
    for (float y = 710; y < 790; y += 20)
      d.Line(Path().MoveTo({215, y}).LineTo({910, y}), 2, Color::White.WithAlpha(0.25f));
    d.Line("M215 690H910", 12, Color::White);
    d.Line("M215 680V800M910 680V800", 12, theme::Navy);
    d.Pop();
  });
  if (size.x < size.y) scene.sprite->largest = 700;  // otherwise it would take three times as long to paint
}

LocalizedString TourNumberLabel(const metagame::TourConfig& tour) {
  if (tour.IsGrandTour()) return Localizer::Localize("grand_tour");
  LocalizedString label = Localizer::Localize("social_friendly_match_tour");
  label.Text += core::FormatPositional(" {0:00}", {tour.TourNumber});
  return label;
}

std::string FormatTrophies(int32_t trophies) {
  std::string text = core::FormatNumber(trophies, "#,##0");
  std::ranges::replace(text, ',', '.');
  return text;
}

const MarkerStyle& MarkerStyle::Of(TrophyRoadMarkerState state, bool isPremium) {
  static const MarkerStyle locked{{Rgb(0x5B7099), Rgb(0x33456C)}, Rgb(0xA9BBDC), Rgb(0xC9D6EE)},
      achieved{{Tone::Green.light, Tone::Green.dark}, Color::White, Color::White, 0.25f},
      premium{{Tone::Violet.light, Tone::Violet.dark}, Color::White, Color::White, 0.25f},
      claimed{{Color::White, Rgb(0xCFDFF8)}, Color::White, theme::GainInk};
  switch (state) {
    case TrophyRoadMarkerState::Claimed: return claimed;
    case TrophyRoadMarkerState::Achieved: return isPremium ? premium : achieved;
    case TrophyRoadMarkerState::Locked: return locked;
    case TrophyRoadMarkerState::Undefined: break;
  }
  throw core::Argument("a marker without a state can't be shown");
}

Surface MarkerStyle::AsSurface() const {
  return Surface({Gradient.TopColor, Gradient.BottomColor}, 40)
      .Border(6, Border)
      .Gloss(Gloss)
      .Base(12, theme::Shade.WithAlpha(0.45f));
}

core::Task<> EndOf(core::Ref<core::Tween> movement, core::CancelToken cancel) {
  core::CompletionSource<> source;
  const core::Task<> ended = source.GetTask();
  movement->OnEnd([source = std::move(source)] { source.Complete(); });
  const core::CancelRegistration cancelling = cancel.Register([movement] {
    if (movement) movement->Kill();
  });
  co_await ended;
}

}  // namespace ui
