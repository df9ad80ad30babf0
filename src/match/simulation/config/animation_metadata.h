#pragma once

#include "engine/core/curve.h"
#include "match/model/stroke_type.h"

namespace match {

class ContentReader;

struct PrepareAnimationData {
  std::string Name;
  float PrepareDuration = 0;  // seconds
};

struct SwingAnimationData {
  std::string Name;
  float StrokeAnimationDuration = 0;  // seconds
  float StrokeContactTime = 0;        // seconds from the swing's start to the ball
  core::Curve RootMotion;             // how far the character drifts, in centimetres over the swing
  float RecoverDistance() const;      // metres
};

// How long each stroke's animation takes, for simulation and animator alike. Animations are found by the
// names of their animator states, such as "Volley_Forehand_Swing": a stroke gets the first path whose words
// all fit it.
class AnimationMetadata {
 public:
  explicit AnimationMetadata(const ContentReader& in);

  const PrepareAnimationData& GetAnimatorPrepareType(StrokeType type) const;
  const SwingAnimationData& GetAnimatorSwingType(StrokeType type) const;

  int32_t GetPrepareAnimationTickDuration(StrokeType type, float fixedDeltaTime) const;
  int32_t GetStrokeTickDuration(StrokeType type, float fixedDeltaTime) const;
  int32_t GetStrokeContactTimeTickDuration(StrokeType type, float fixedDeltaTime) const;
  float GetStrokeRecoverDistance(StrokeType type) const {
    return GetAnimatorSwingType(type).RecoverDistance();
  }

  // The stroke that a state's name describes.
  static StrokeType ParseStrokeType(std::string_view name);

 private:
  // The states' names as a tree of their words. A word "Not…" keeps strokes of that kind out.
  struct Node {
    std::string Path;
    std::vector<std::pair<std::string, std::unique_ptr<Node>>> Links;  // in the order they were added
    void Add(std::string_view animatorPath);
    StrokeType Traverse(StrokeType type, bool isPrepare) const;
  };

  template <class Data>
  struct Animations {
    std::unordered_map<StrokeType, Data> ByPath;
    mutable std::unordered_map<StrokeType, const Data*> ByStroke;  // filled as strokes are asked for
  };
  template <class Data>
  const Data& Find(const Animations<Data>& animations, StrokeType type, bool isPrepare, const Data& fallback,
                   std::string_view error) const;

  Node _graph;
  Animations<PrepareAnimationData> _prepares;
  Animations<SwingAnimationData> _swings;
};

// How long a player celebrates a won match, in fixed steps.
int32_t GetCelebrationTickDuration(float fixedDeltaTime);

}  // namespace match
