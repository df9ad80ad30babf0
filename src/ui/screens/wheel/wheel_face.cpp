/*
 * Loads a wheel's colours and builds its face, a painted disc with a prize card on each wedge.
 * Painting picks colours by remainder, so it depends on LoadWheelLook having refused empty lists.
 * The disc is divided by the constant Wedges and the cards by the number of wedges in the
 * metadata, so the two line up when the wheel has 14.
 */
#include "ui/screens/wheel/wheel_face.h"

#include "assets/bundles/asset_bundle_library.h"
#include "engine/core/fields.h"
#include "engine/ui/drawing.h"
#include "engine/ui/path.h"
#include "ui/cards/widget_factory.h"

// These keys are the names under which the bundle's records store the colours.
FIELDS(ui::WheelLook, {"wedges", &R::Wedges}, {"line", &R::Line}, {"rim", &R::Rim}, {"stand", &R::Stand},
       {"bulbs", &R::Bulbs}, {"name", &R::Name})

namespace ui {

using core::Vector2;

core::Task<std::shared_ptr<const WheelLook>> LoadWheelLook(Services services, bool isFree) {
  const auto loading =
      services->AssetBundleLibrary->LoadAssetBundle("wheelassetbundle", assets::BundleLoadIntent::ByDemand);
  const auto bundle = co_await loading;
  auto look = bundle ? bundle->LoadAsset<WheelLook>(isFree ? "WheelFree" : "WheelPremium") : nullptr;
  // A missing bundle, a missing record and an empty colour list end in the same exception. Past
  // this point the lists can be indexed by remainder without dividing by zero.
  if (!look || look->Wedges.empty() || look->Bulbs.empty()) throw core::OutOfRange("the wheel's colours");
  co_return look;
}

static std::shared_ptr<Sprite> PaintDisc(const WheelLook& look) {
  // The radius is 1024 / 2 - 4 = 508, which leaves a margin for the outline at the sprite's edge.
  constexpr float size = WheelFace::Diameter, radius = size / 2 - 4, angle = WheelFace::WedgeAngle;
  // The name is the key under which the sprite is found again, so it holds every colour that the
  // painting uses. Anything new that changes the picture must go into it as well.
  std::string name = "wheel_disc_" + look.Line.Hex();
  for (const core::Color& wedge : look.Wedges) name += wedge.Hex();
  return Sprites::FindOrMake(name, {size, size}, [look](Drawing& d) {
    const auto at = [](float degrees) {  // clockwise from the top, y down
      const float turn = degrees * core::kDegreesToRadians;
      return Vector2{std::sin(turn), -std::cos(turn)} * radius;
    };
    for (int i = 0; i < WheelFace::Wedges; ++i) {
      const core::Color color = look.Wedges[size_t(i) % look.Wedges.size()];
      Path wedge;
      // Half a wedge back, so that wedge i is centred on i * 25.7 degrees. Wedge 0 runs from about
      // -12.9 to 12.9 and has its middle at the top.
      wedge.MoveTo({}).LineTo(at((float(i) - 0.5f) * angle));
      wedge.ArcTo({radius, radius}, 0, false, true, at((float(i) + 0.5f) * angle)).Close();
      d.PaintRadial(wedge, {}, radius, {Lerp(color, look.Line, 0.35f), color});
      d.Line(wedge, 7, look.Line);
    }
  });
}

WheelFace& WheelFace::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("WheelFace", &parent.transform);
  rect.SetSize({Diameter, Diameter});
  auto& face = rect.GetObject().Add<WheelFace>();
  face._disc = &rect.GetObject().Add<Image>();
  face._disc->takesTouches = false;
  return face;
}

void WheelFace::Setup(const Services& services, const WheelLook& look, const liveops::WheelMetadata& wheel) {
  _disc->sprite = PaintDisc(look);
  // The wedges' tips meet in the middle.
  RectTransform& hub = RectTransform::Create("Wedges", &GetTransform());
  for (size_t i = 0; i < wheel.Wedges.size(); ++i) {
    const liveops::WedgeMetadata& wedge = wheel.Wedges[i];
    auto& card = services->WidgetFactory->GetWheelWedgeRewardCard(hub, wedge.Reward.GetRewardID(),
                                                                  wedge.Reward.Quantity);
    card.SetAsJackpot(wedge.Type == liveops::WedgeType::Special);
    // Negative angles turn clockwise, the way the disc is painted. With 14 wedges card 1 stands at
    // about -25.7 degrees, over wedge 1.
    card.SetWedge(hub, -360 / float(wheel.Wedges.size()) * float(i));
  }
}

}  // namespace ui
