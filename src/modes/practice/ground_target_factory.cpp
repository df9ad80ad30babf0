/*
 * Builds the lists of rectangles that drills lay over the court, each with its points, borders,
 * colours and the kind of hit it reports. Positions are fractions of the far singles court: x runs
 * from 0 to 1 across it, y from 0 at the net to 1 at the baseline, and negative y lies on the
 * player's own half. Small helpers supply the pieces that several drills share. The sequenced
 * drill cuts the court into quarters and picks a layout by step number; its counter is the one
 * thing that changes between calls.
 */
#include "modes/practice/ground_target_factory.h"

namespace modes {

using core::Color;
using core::Vector2;
using match::GroundBorder;
using match::GroundTargetParameters;
using match::GroundTargetType;
using match::PointsSizeCategory;
using enum match::GroundBorder;
using enum match::PointsSizeCategory;
using enum match::GroundTargetType;
using Scheme = GroundTargetParameters::ColorScheme;
using Targets = GroundTargetFactory::Targets;

namespace {

constexpr Color kNothing{0, 0, 0, 0}, kInvisible{1, 1, 1, 0}, kWhite{1, 1, 1, 1}, kOutline{0, 0, 0, 0.45f},
    kGreen{0.698f, 1, 0, 0.65f}, kBlue{0.32f, 0.62f, 0.97f, 0.9f};

// Fills the scheme by position: the second colour is for the target at rest, the third for after a
// hit, the seventh for the outline. Callers that need more change the result, as the blinking
// court does.
Scheme White(Color normal, Color hit, Color outline = kOutline) {
  return {kWhite, normal, hit, kWhite, kWhite, kNothing, outline, false, true};
}

// Can't be seen until a ball lands there, then turns red. The static is built on the first call
// and outlives the callers, so the reference stays valid.
const Scheme& Mistake() {
  static const Scheme scheme = White(kInvisible, {0.8f, 0, 0, 0.6f});
  return scheme;
}

GroundTargetParameters FarCourt(int32_t points, GroundBorder borders, const Scheme& scheme,
                                GroundTargetType type, bool fadesIn) {
  return {points, {0, 0}, {1, 1}, borders, scheme, Hidden, type, fadesIn};
}

// Each strip is 0.166 of the court's width. At 0 points, it loses to a court worth 1 wherever a
// landing counts for both, because GroundTargetCollisionSystem picks the higher.
void AddAlleys(Targets& targets, const Scheme& scheme, PointsSizeCategory label, GroundTargetType type) {
  targets.emplace_back(0, Vector2{-0.166f, 0}, Vector2{0, 1}, None, scheme, label, type, true);
  targets.emplace_back(0, Vector2{1, 0}, Vector2{1.166f, 1}, None, scheme, label, type, true);
}

// Marks everything but the far singles court as out.
void AddOutRegions(Targets& targets) {
  AddAlleys(targets, Mistake(), Hidden, Out);
  // The first two regions run the full depth from -2 to 2, so the two behind the baselines need to
  // span just -0.166 to 1.166.
  const std::pair<Vector2, Vector2> beyond[] = {{{-1, -2}, {-0.166f, 2}},
                                                {{1.166f, -2}, {2, 2}},
                                                {{-0.166f, -2}, {1.166f, -1}},
                                                {{-0.166f, 1}, {1.166f, 2}},
                                                {{0, -1}, {1, 0}}};
  for (const auto& [from, to] : beyond) targets.emplace_back(0, from, to, None, Mistake(), Hidden, Out, true);
}

}  // namespace

Targets GroundTargetFactoryTargetHitPractice::GenerateTarget(int32_t) {
  // Only the resting alpha varies, and it falls with the points, from 0.64 for 200 down to 0 for
  // 40.
  const auto scheme = [](float alpha) { return White({1, 1, 1, alpha}, kBlue, {0, 0, 0, 1}); };
  const Scheme highest = scheme(0.64f), high = scheme(0.48f), mid = scheme(0.24f), low = scheme(0);
  constexpr float kNear = 0.18174173f, kMidNear = 0.2730331f, kMidFar = 0.6365166f, kFar = 0.8182583f;
  const auto target = [](int32_t points, Vector2 from, Vector2 to, GroundBorder borders, const Scheme& colors,
                         PointsSizeCategory label = SmallSize) {
    return GroundTargetParameters(points, from, to, borders, colors, label, Score, true);
  };
  // The pieces tile the unit square, so moving an edge means moving it in the neighbours too. Each
  // visible line is drawn by one of the two pieces that share it: the first corner draws its right
  // side, and the 150 piece beside it omits its left.
  return {target(200, {0, kFar}, {0.125f, 1}, Bottom | Right, highest),
          target(150, {0.125f, kFar}, {0.875f, 1}, Bottom, high),
          target(200, {0.875f, kFar}, {1, 1}, Left | Bottom, highest),
          target(150, {0, kNear}, {0.125f, kFar}, Right, high),
          target(100, {0.125f, kMidNear}, {0.25f, kMidFar}, None, mid),
          target(100, {0.125f, kNear}, {0.875f, kMidNear}, None, mid),
          target(100, {0.75f, kMidNear}, {0.875f, kMidFar}, None, mid),
          target(100, {0.125f, kMidFar}, {0.875f, kFar}, None, mid),
          target(40, {0.25f, kMidNear}, {0.75f, kMidFar}, All, low, MidSize),
          target(150, {0.875f, kNear}, {1, kFar}, Left, high),
          target(200, {0, 0}, {0.125f, kNear}, Right | Top, highest),
          target(150, {0.125f, 0}, {0.875f, kNear}, Top, high),
          target(200, {0.875f, 0}, {1, kNear}, Left | Top, highest)};
}

Targets GroundTargetFactorySimulationMatch::GenerateTarget(int32_t index) {
  // Step 0 covers x from 0.5 to 1, other steps 0 to 0.5. The target gives 0 points, but its type
  // is Score, so a hit still raises BallsIn.
  const float left = index == 0 ? 0.5f : 0;
  return {{0,
           {left, 0.54f},
           {left + 0.5f, 1},
           All,
           White({1, 1, 1, 0.2f}, {1, 1, 1, 0.5f}),
           Hidden,
           Score,
           true}};
}

Targets FullMissesGroundTargetFactory::GenerateTarget(int32_t) {
  Targets targets;
  switch (_court) {
    case Court::Invisible:
      targets.push_back(FarCourt(1, All, White({0.698f, 1, 0, 0}, kGreen), Score, true));
      break;
    case Court::Cyclic: {
      Scheme blinking = White({1, 1, 1, 0.35f}, kGreen);
      blinking.NormalColorCycle = {kInvisible};
      targets.push_back(FarCourt(1, All, blinking, Score, false));
      break;
    }
    case Court::Highlighted:
      targets.push_back(FarCourt(1, All, White({1, 1, 1, 0.35f}, {1, 1, 1, 0.65f}), Score, true));
      break;
    case Court::Trigger: break;
  }
  AddOutRegions(targets);
  // Worth 1 point against 0 for the regions around it, so it wins where both match. As a Trigger,
  // it produces a hit event without raising BallsIn.
  if (_court == Court::Trigger) {
    const Scheme invisible{kInvisible, kInvisible, kInvisible, kInvisible, kInvisible, kNothing, kInvisible};
    targets.push_back(FarCourt(1, All, invisible, Trigger, false));
  }
  return targets;
}

Targets GroundTargetFactoryStrongStrokePractice::GenerateTarget(int32_t) {
  Targets targets{FarCourt(1, None, White({0, 0, 0, 0.12f}, {0.32f, 0.62f, 0.97f, 0.12f}), Score, true)};
  if (_showsMistakes) AddAlleys(targets, Mistake(), Hidden, Score);
  return targets;
}

Targets GroundTargetFactoryTapToMove::GenerateTarget(int32_t) {
  const Scheme scheme{kWhite, kNothing, kNothing, kNothing, kNothing, kNothing, kNothing};
  return {{1, {0.3f, -0.8f}, {0.6f, -0.6f}, None, scheme, Hidden, Trigger, true}};
}

Targets GroundTargetFactoryHowToServe::GenerateTarget(int32_t) {
  Scheme scheme = White({1, 1, 1, 0.2f}, {1, 1, 1, 0.5f});
  // The target asks for all four borders, so both border colours are made transparent to keep the
  // lines from showing.
  scheme.BorderColor = scheme.HitBorderColor = kNothing;
  return {{0, {0.5f, 0}, {1, 0.54f}, All, scheme, Hidden, Score, true}};
}

// The sequence

namespace {

const Scheme kHigh{{0.83f, 0.48f, 1, 1},
                   {0.83f, 0.47f, 1, 0.4f},
                   {0.89f, 0.67f, 1, 0.8f},
                   {0.89f, 0.67f, 1, 1},
                   {0.96f, 0.86f, 1, 1},
                   kOutline,
                   kOutline,
                   false,
                   true};
const Scheme kMid{{1, 0.7f, 0.12f, 1},
                  {1, 0.7f, 0.12f, 0.2f},
                  {1, 0.82f, 0.48f, 0.8f},
                  {1, 0.82f, 0.48f, 1},
                  {1, 0.89f, 0.68f, 1},
                  kOutline,
                  kOutline,
                  false,
                  true};
const Scheme kLow{{0.69f, 0.94f, 1, 1},
                  {0.35f, 0.87f, 1, 0.2f},
                  {0.64f, 0.93f, 1, 0.8f},
                  {0.64f, 0.93f, 1, 1},
                  {0.69f, 0.94f, 1, 1},
                  kOutline,
                  kOutline,
                  false,
                  true};
const Scheme kMiss{kWhite, kInvisible, {0.8f, 0, 0, 0.6f}, {0.8f, 0, 0, 0.6f}, kWhite, kOutline, kOutline,
                   false,  true};
const Scheme kTrigger{kNothing, kNothing, kNothing, kNothing, kWhite, kNothing, kNothing};

constexpr float kServiceLine = 0.53826743f;

// Sorts the two corners, because a quarter's lines run inwards and so count down on the right and
// at the top: (1, 1) and (0.8, 0.8) become (0.8, 0.8) to (1, 1). Points other than 150 and 100 get
// the colours of kLow.
GroundTargetParameters Piece(int32_t points, Vector2 a, Vector2 b, GroundBorder borders,
                             PointsSizeCategory label) {
  const Scheme& scheme = points == 150 ? kHigh : points == 100 ? kMid : kLow;
  return {points,
          {std::min(a.x, b.x), std::min(a.y, b.y)},
          {std::max(a.x, b.x), std::max(a.y, b.y)},
          borders,
          scheme,
          label,
          Score,
          true};
}

// A quarter of the far court. U and V return its dividing lines, from the outer corner inwards.
struct Quarter {
  bool Right, Top;
  // Right mirrors left, and both end at 0.5, so the quarters meet in the middle.
  std::array<float, 4> U() const {
    return Right ? std::array{1.f, 0.8f, 0.625f, 0.5f} : std::array{0.f, 0.2f, 0.375f, 0.5f};
  }
  std::array<float, 4> V() const {
    if (!Top) return {0, 0.21530698f, 0.40370059f, kServiceLine};
    return {1, Right ? 0.8f : 0.81421876f, 0.65166014f, kServiceLine};
  }
};
constexpr Quarter kTopLeft{false, true}, kBottomLeft{false, false}, kBottomRight{true, false},
    kTopRight{true, true};

// 150 points in the corner and 100 around it.
void AddCorner(Targets& targets, const Quarter& quarter) {
  const auto u = quarter.U(), v = quarter.V();
  const GroundBorder side = quarter.Right ? Left : Right, end = quarter.Top ? Bottom : Top;
  targets.push_back(Piece(150, {u[0], v[0]}, {u[1], v[1]}, side | end, BigSize));
  targets.push_back(Piece(100, {u[1], v[1]}, {u[2], v[2]}, side | end, MidSize));
  // These two complete an L of 100 points around the corner. They hide their label, so that it
  // shows once, on the diagonal piece, and each draws just the border that continues the L's inner
  // edge.
  targets.push_back(Piece(100, {u[1], v[0]}, {u[2], v[1]}, side, Hidden));
  targets.push_back(Piece(100, {u[0], v[1]}, {u[1], v[2]}, end, Hidden));
}

void AddQuarter(Targets& targets, const Quarter& quarter) {
  AddCorner(targets, quarter);
  const auto u = quarter.U(), v = quarter.V();
  targets.push_back(Piece(50, {u[2], v[2]}, {u[3], v[3]}, None, SmallSize));
  targets.push_back(Piece(50, {u[2], v[0]}, {u[3], v[2]}, None, Hidden));
  targets.push_back(Piece(50, {u[0], v[2]}, {u[2], v[3]}, None, Hidden));
}

Targets WholeCourt() {
  Targets targets;
  AddAlleys(targets, kMiss, SmallSize, Out);
  for (const Quarter& quarter : {kBottomLeft, kBottomRight, kTopLeft, kTopRight}) AddCorner(targets, quarter);
  // The corners leave a cross, cut here into a centre and four arms. The centre runs from about
  // (0.375, 0.404) to (0.625, 0.652). The left quarters' V lines serve both sides, as the third
  // doesn't depend on Right.
  const float left = kBottomLeft.U()[2], right = kBottomRight.U()[2], near = kBottomLeft.V()[2],
              far = kTopLeft.V()[2];
  targets.push_back(Piece(50, {left, near}, {right, far}, None, BiggerSize));
  targets.push_back(Piece(50, {left, 0}, {right, near}, None, Hidden));
  targets.push_back(Piece(50, {left, far}, {right, 1}, None, Hidden));
  targets.push_back(Piece(50, {0, near}, {left, far}, None, Hidden));
  targets.push_back(Piece(50, {right, near}, {1, far}, None, Hidden));
  return targets;
}

// Hits in the silent quarters are reported, but give no points.
Targets Quarters(std::initializer_list<Quarter> silent, std::initializer_list<Quarter> scoring) {
  Targets targets;
  // A silent quarter ends at the same middle lines as a scoring one, so the two kinds fit
  // together. Callers name each of the four quarters once, in one list or the other; balls in a
  // quarter left out would miss.
  for (const Quarter& quarter : silent) {
    const Vector2 from{quarter.Right ? 0.5f : 0, quarter.Top ? kServiceLine : 0};
    const Vector2 to{quarter.Right ? 1 : 0.5f, quarter.Top ? 1 : kServiceLine};
    targets.emplace_back(0, from, to, None, kTrigger, SmallSize, Trigger, true);
  }
  AddAlleys(targets, kMiss, SmallSize, Out);
  for (const Quarter& quarter : scoring) AddQuarter(targets, quarter);
  return targets;
}

}  // namespace

// The cycle is the whole court, top right, top left, bottom right with top left, top left, top
// right. Step 6 starts it again.
Targets GroundTargetFactorySequencedTargetHitPractice::GenerateTarget(int32_t index) {
  switch (index % 6) {
    case 0: return WholeCourt();
    case 3: return Quarters({kTopRight, kBottomLeft}, {kBottomRight, kTopLeft});
    case 2:
    case 4: return Quarters({kTopRight, kBottomLeft, kBottomRight}, {kTopLeft});
    default: return Quarters({kTopLeft, kBottomLeft, kBottomRight}, {kTopRight});
  }
}

}  // namespace modes
