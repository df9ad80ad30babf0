#include "app/client/development_scenes.h"

#include "app/client/online_delegate.h"
#include "engine/core/error.h"
#include "engine/core/folders.h"

namespace app {

namespace {

struct Scene {
  std::string_view Name;
  void (*Play)(const json::Value& fields, MatchWindowOptions options);
};

// The player's program and a match server in one process.
constexpr Scene kScenes[] = {{"OnlineScene", [](const json::Value& fields, MatchWindowOptions options) {
                                OnlineDelegate root(OnlineScene::Read(fields));
                                options.Match.TourId = root.TourId();
                                options.Match.FindMatch = [&root] { return root.FindMatch(); };
                                options.Frames.empty() ? PlayInWindow(options) : SaveFrames(options);
                              }}};

}  // namespace

void PlayScene(const std::string& name, const MatchWindowOptions& options) {
  const auto* const scene = std::ranges::find(kScenes, name, &Scene::Name);
  if (scene == std::end(kScenes)) {
    std::string names;
    for (const Scene& known : kScenes) names += " " + std::string(known.Name);
    throw core::Argument("there is no scene " + name + ", only" + names);
  }
  scene->Play(json::ParseFile(core::Folders::Content() / "scenes" / (name + ".json")), options);
}

}  // namespace app
