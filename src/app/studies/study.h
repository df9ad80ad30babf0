#pragma once

#include "engine/core/color.h"
#include "engine/core/json.h"
#include "engine/core/object.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {
class IBallTrajectory;
}

namespace app {

// One mechanism of the game on an empty court, for tuning it. Its numbers are in a scene's file and take
// effect as soon as that is saved. The results are drawn and listed.
class Study : public core::Object {
 public:
  virtual void Read(const json::Value& fields) = 0;
  virtual void Update() = 0;                        // each frame
  virtual bool HasCamera() const { return false; }  // true if it brings its own

  const std::vector<std::pair<std::string, std::string>>& Results() const { return _results; }

  using Make = std::shared_ptr<Study> (*)(std::shared_ptr<const match::GameplayContent> content);
  struct Kind {
    std::string_view Name;
    Study::Make Make;
  };
  static std::span<const Kind> All();

 protected:
  void Tell(std::string name, float value);
  void Tell(std::string name, core::Vector3 value);
  void Tell(std::string name, std::string value);

 private:
  std::vector<std::pair<std::string, std::string>> _results;
};

// Draws a ball's flight as a line through `count` points, `step` seconds apart.
void DrawFlight(const match::IBallTrajectory& flight, int32_t count, float step, core::Color color);
void DrawGround(const core::Rect& rect, core::Color color);

}  // namespace app
