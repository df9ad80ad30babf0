#include "app/client/client_matches.h"

#include "analytics/match_systems.h"
#include "app/client/client_bundles.h"
#include "engine/core/folders.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/local/local_match.h"
#include "match/simulation/config/gameplay_content.h"
#include "modes/practice/practice_systems.h"
#include "presentation/assembly/match_art.h"
#include "presentation/presentation_systems.h"
#include "session/remote_settings.h"
#include "ui/framework/client_services.h"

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

std::shared_ptr<ui::ClientServices> MatchServices(std::shared_ptr<presentation::MatchArt> art,
                                                  std::shared_ptr<analytics::RudaraAnalytics> analytics) {
  auto made = core::Make<ui::ClientServices>();
  made->MatchFactory = ClientMatches();
  made->MatchArt = art ? std::move(art) : ClientBundles::BuiltInArt();
  made->AssetBundleLibrary = made->MatchArt->Bundles;
  made->ItemAssets = made->MatchArt->Items;
  made->Configs = MatchContent().Server.Configs;
  made->Configuration = MatchContent().Server.Gameplay->Configuration;
  made->Analytics = std::move(analytics);
  return made;
}

}  // namespace app
