/*
 * Finds the prepare and swing animations of a stroke by matching its flags with the words in
 * animator state names. The constructor builds a tree of all paths, then sends each stroke's own
 * type through it and files its data under the type that Traverse returns. Lookups walk the same
 * tree, so a stroke with more flags than a path names can still reach that path's data. Find
 * remembers what it found, and the tick methods convert seconds into fixed steps.
 */
#include "match/simulation/config/animation_metadata.h"

#include "engine/core/log.h"
#include "engine/core/numbers.h"
#include "match/simulation/config/content_reader.h"

namespace match {

namespace {

bool Has(std::string_view text, std::string_view word) { return text.find(word) != std::string_view::npos; }

// The word must not be empty, or the loop would never end.
std::string Without(std::string text, std::string_view word) {
  for (size_t at; (at = text.find(word)) != std::string::npos;) text.erase(at, word.size());
  return text;
}

// "ForehandVolley" becomes "Volley", because the parent node already names the side.
std::string HandleCompositeKey(std::string key) {
  // A key that is just the side stays whole, as removing it would leave nothing.
  // "NotForehandVolley" becomes "NotVolley".
  for (const std::string_view side : {"Forehand", "Backhand"})
    if (key != side && Has(key, side)) key = Without(std::move(key), side);
  return key;
}

}  // namespace

StrokeType AnimationMetadata::ParseStrokeType(std::string_view name) {
  using enum StrokeType;
  StrokeType type = None;
  // Only the first word found of each group counts, so "SuperFar" isn't also "Far".
  const auto first = [&](std::initializer_list<std::pair<std::string_view, StrokeType>> words) {
    for (const auto& [word, flag] : words)
      if (Has(name, word)) {
        type = type | flag;
        return;
      }
  };
  // Needed because "NotLow" contains "Low": the negated word must not set the flag.
  const auto unless = [&](std::string_view word, StrokeType flag,
                          std::initializer_list<std::string_view> banned) {
    if (Has(name, word) &&
        std::ranges::none_of(banned, [&](std::string_view other) { return Has(name, other); }))
      type = type | flag;
  };
  unless("LeftHanded", LeftHanded, {"NotLeftHanded"});
  first({{"Forehand", Forehand}, {"Backhand", Backhand}, {"Stepback", Stepback}, {"Service", Service}});
  first({{"Forward", Forward}, {"Smash", Smash}, {"Ground", Ground}});
  first({{"Body", Body}, {"Close", Close}, {"Optimal", Optimal}, {"SuperFar", SuperFar}, {"Far", Far}});
  first({{"Weak", Weak}, {"Medium", Medium}, {"SuperStrong", SuperStrong}, {"Strong", Strong}});
  // "NotForehandVolley" doesn't contain "NotVolley", so the spellings with a side are listed too.
  unless("Volley", Volley, {"NotForehandVolley", "NotBackhandVolley", "NotVolley"});
  unless("Low", Low, {"NotLow"});
  unless("Fast", Fast, {"NotFast"});
  first({{"AboveRunSpeed", Running}, {"Running", Running}});
  return type;
}

void AnimationMetadata::Node::Add(std::string_view animatorPath) {
  std::string path(animatorPath);
  std::erase(path, '*');
  Node* node = this;
  std::istringstream parts(path);
  for (std::string part; std::getline(parts, part, '_');) {
    const std::string key = HandleCompositeKey(part);
    // Paths with the same beginning share its nodes. New links go to the end, which gives earlier
    // paths priority in Traverse.
    auto link = std::ranges::find(node->Links, key, &decltype(Links)::value_type::first);
    if (link == node->Links.end()) {
      auto child = std::make_unique<Node>();
      child->Path = node->Path.empty() ? key : node->Path + "_" + key;
      link = node->Links.emplace(node->Links.end(), key, std::move(child));
    }
    node = link->second.get();
  }
}

StrokeType AnimationMetadata::Node::Traverse(StrokeType type, bool isPrepare) const {
  const StrokeType own = ParseStrokeType(Path);
  // Enters the first child that fits and doesn't come back to try a later one, so the order of the
  // links decides between several that fit.
  for (const auto& [key, child] : Links) {
    if (!(isPrepare && key == "Prepare")) {
      const StrokeType need = ParseStrokeType(key);
      // "NotVolley" needs no flag and bans Volley.
      const StrokeType banned =
          Has(key, "Not") ? ParseStrokeType(Without(key, "Not")) & ~need : StrokeType::None;
      // The stroke must have all the flags that the key needs and none that it bans; its other
      // flags don't matter. A key without flag words, such as "Swing", fits every stroke.
      if ((need & ~type) != StrokeType::None || (type & banned) != StrokeType::None) continue;
    }
    return own | child->Traverse(type, isPrepare);
  }
  return own;
}

AnimationMetadata::AnimationMetadata(const ContentReader& in) {
  const auto strokes = in.Items("strokes");
  // The tree must be complete before the first Traverse below, because a path added later could
  // change where a stroke ends.
  for (const char* phase : {"_Prepare", "_Swing"})
    for (const ContentReader& stroke : strokes) _graph.Add(stroke.GetText("path") + phase);
  for (const ContentReader& stroke : strokes) {
    const std::string path = stroke.GetText("path");
    const StrokeType type = ParseStrokeType(path);
    const float duration = stroke.GetFloat("swing");
    // If two strokes end at the same type, the later one replaces the earlier.
    _prepares.ByPath[_graph.Traverse(type, true)] = {path + "_Prepare", stroke.GetFloat("prepare")};
    // Metres become centimetres: a recoverDistance of 0.5 gives a straight line from 0 to 50 over
    // the swing.
    _swings.ByPath[_graph.Traverse(type, false)] = {
        path + "_Swing", duration, stroke.GetFloat("contact"),
        core::Curve::Linear({{0, 0}, {duration, 100 * stroke.GetFloat("recoverDistance")}})};
  }
}

template <class Data>
const Data& AnimationMetadata::Find(const Animations<Data>& animations, StrokeType type, bool isPrepare,
                                    const Data& fallback, std::string_view error) const {
  // A reference into the cache, so assigning to it below fills the entry. After a miss it stays
  // null, and the next call searches and logs again.
  const Data*& known = animations.ByStroke[type];
  if (!known) {
    const auto found = animations.ByPath.find(_graph.Traverse(type, isPrepare));
    if (found == animations.ByPath.end()) {
      logging::Error(error, {_graph.Traverse(type, isPrepare), type});
      return fallback;
    }
    // The pointer stays valid because ByPath is filled only in the constructor.
    known = &found->second;
  }
  return *known;
}

const PrepareAnimationData& AnimationMetadata::GetAnimatorPrepareType(StrokeType type) const {
  // Static, because the caller gets a reference that must outlive this call.
  static const PrepareAnimationData fallback{"None", 0.2f};
  return Find(_prepares, type, true, fallback,
              "Prepare animation not found for type {prepareGraphType} ({strokeType})");
}

const SwingAnimationData& AnimationMetadata::GetAnimatorSwingType(StrokeType type) const {
  static const SwingAnimationData fallback{"None", 0.5f, 0.1f, core::Curve::Linear({{0, 0}, {0.5f, 0}})};
  return Find(_swings, type, false, fallback,
              "Swing animation not found for type {swingGraphType} ({strokeType})");
}

int32_t AnimationMetadata::GetPrepareAnimationTickDuration(StrokeType type, float fixedDeltaTime) const {
  return core::SecondsToTicks(GetAnimatorPrepareType(type).PrepareDuration, fixedDeltaTime);
}
int32_t AnimationMetadata::GetStrokeTickDuration(StrokeType type, float fixedDeltaTime) const {
  return core::SecondsToTicks(GetAnimatorSwingType(type).StrokeAnimationDuration, fixedDeltaTime);
}
int32_t AnimationMetadata::GetStrokeContactTimeTickDuration(StrokeType type, float fixedDeltaTime) const {
  return core::SecondsToTicks(GetAnimatorSwingType(type).StrokeContactTime, fixedDeltaTime);
}

// The last key holds the total drift, and its sign is dropped: -50 gives 0.5. An empty curve has
// no last key and gives 0.
float SwingAnimationData::RecoverDistance() const {
  return RootMotion.IsEmpty() ? 0 : std::abs(RootMotion.Keys().back().value) / 100;
}

// A fixed time that doesn't come from the content: about 58 steps at 60 steps per second.
int32_t GetCelebrationTickDuration(float fixedDeltaTime) {
  return core::SecondsToTicks(0.9666667f, fixedDeltaTime);
}

}  // namespace match
