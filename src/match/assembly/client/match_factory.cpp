#include "match/assembly/client/match_factory.h"

#include "match/assembly/local/local_match.h"
#include "metagame/model/metagame_config_collection.h"

namespace match {

MatchFactory MatchFactory::WithDocuments(
    std::shared_ptr<const metagame::MetagameConfigCollection> documents) const {
  ClientMatchContent content = _content;
  content.Configs = documents;
  if (!_local) return MatchFactory(std::move(content));
  LocalMatchContent local = *_local;
  local.Items = documents->ItemsConfig;
  local.Tours = documents->TourConfig;
  local.Server.Configs = std::move(documents);
  return MatchFactory(std::move(content), std::make_shared<LocalMatchContent>(std::move(local)));
}

}  // namespace match
