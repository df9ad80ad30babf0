#pragma once

#include "engine/core/log.h"
#include "match/netcode/messages/match_tags.h"

namespace net {

// Names the match and player in what is logged about a connection. The tags must outlive it.
class TagEnricher final : public logging::Enricher {
 public:
  explicit TagEnricher(const match::MatchTags& tags) : _tags(tags.LoggingTags) {}
  void Enrich(logging::Properties& properties) const override {
    for (const auto& [name, value] : _tags) properties.AddIfAbsent(name, value);
  }

 private:
  const match::MatchTags::Tags& _tags;
};

}  // namespace net
