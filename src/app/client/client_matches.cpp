#include "app/client/client_matches.h"

#include "analytics/match_systems.h"
#include "engine/core/folders.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/local/local_match.h"
#include "modes/practice/practice_systems.h"
#include "presentation/presentation_systems.h"
#include "session/remote_settings.h"

namespace app {

const match::LocalMatchContent& MatchContent() {
  static const auto content = match::LocalMatchContent::Load(core::Folders::Content(), session::Settings());
  return content;
}

const std::shared_ptr<const match::MatchFactory>& ClientMatches() {
  static const std::shared_ptr<const match::MatchFactory> factory = [] {
    auto made =
        std::make_shared<match::MatchFactory>(match::ClientMatchContent(MatchContent().Server),
                                              std::make_shared<match::LocalMatchContent>(MatchContent()));
    presentation::RegisterPresentationSystems(made->Systems());
    modes::RegisterPracticeSystems(made->Systems());
    analytics::RegisterAnalyticsSystems(made->Systems());
    return made;
  }();
  return factory;
}

}  // namespace app
