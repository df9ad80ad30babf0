#include "platform/rules/rules_profile.h"

namespace platform {

RulesProfile PlatformRulesProfile(std::shared_ptr<IPlatformNetworking> networking, const std::string& address,
                                  std::shared_ptr<const Identification> identification,
                                  std::shared_ptr<IAnalytics> analytics, std::filesystem::path folder,
                                  std::function<NameValues()> parameters) {
  RulesProfile profile;
  profile.settings.enabled = profile.settings.enablePollingOfGetRules = true;
  profile.settings.timeToPollGetRulesInSeconds = 600;
  profile.settings.analyticsSettings = {
      .enableDebug = true, .useSessionCount = true, .sendSaveCountersEvents = true};
  profile.playerId = identification->Player.AccountId;
  profile.analytics = std::move(analytics);
  profile.eventPrefix = "popupoffers:";
  profile.folder = std::move(folder);
  profile.sessionFileType = {
      "Orvane.Platform.PopupOffers.RemoteActions.SessionCounterFile",
      "Orvane.Platform.Services.PopupOffers, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null"};
  profile.ask =
      RulesApi::ServiceOfPlatform(std::move(networking), address, identification, std::move(parameters));
  profile.identification = std::move(identification);
  profile.keepEarlyEvents = profile.groupsDigits = true;
  return profile;
}

}  // namespace platform
