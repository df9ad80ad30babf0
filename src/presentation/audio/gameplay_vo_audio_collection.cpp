#include "presentation/audio/gameplay_vo_audio_collection.h"

namespace presentation {

void GameplayVOAudioCollection::PlayPlayerVO(Source player, std::optional<PlayerEffortLevel> effort,
                                             PlayerVOType type) const {
  if (effort) SetSwitch("EffortLevel", *effort, player);
  SetSwitch("PlayerVO", type, player);
  PostEvent("PlayerVO", player);
}

void GameplayVOAudioCollection::SetUmpireGender(Source umpire, configuration::GenderState gender) const {
  SetParameter("UmpireGender", float(std::max(gender, configuration::GenderState::Male)), umpire);
}

void GameplayVOAudioCollection::PlayUmpireScoreSequence(Source umpire, int32_t home, int32_t visitor) const {
  SetParameter("HomeScore", float(home), umpire);
  SetParameter("VisitorScore", float(visitor), umpire);
  PostEvent("UmpireScoreSequence", umpire);
}

void GameplayVOAudioCollection::PlayUmpireScoreOneShot(Source umpire, UmpireScoreOneShot call) const {
  SetSwitch("UmpireScoreOneShot", call, umpire);
  PostEvent("UmpireScoreOneShot", umpire);
}

}  // namespace presentation
