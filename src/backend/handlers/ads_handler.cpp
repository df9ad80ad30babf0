#include "backend/handlers/handlers.h"
#include "backend/shop/ad_videos.h"

namespace backend {

// Rewarded videos: what they give, and who has watched one.
void AddAdsHandler(Routes& routes, Services& services) {
  routes.Add("metagame.gameAdsHandler.getAdsConfig", [&](const Request&) {
    return json::Object({{"adsConfig", services.documents.Content("ads")}});
  });
  routes.Add("metagame.gameAdsHandler.getAdsPrizeConfig", [&](const Request& request) {
    const std::string& placement = request.parameters.Text("adsPlacementType");
    return json::Object(
        {{"adsPrizeConfig", services.documents.Content("ads")[placement]["prizeSegments"]["default"]}});
  });
  routes.Add("metagame.gameAdsHandler.videoWatched", [&](const Request& request) {
    return AdVideos(request.Asker(), services)
        .Watch(request.parameters.Text("adsPlacementType"), request.parameters.Text("adsImpressionId"));
  });
  routes.Add("metagame.gameAdsHandler.speedUpVideoWatched", [&](const Request& request) {
    return AdVideos(request.Asker(), services)
        .SpeedUpBag(request.parameters.Int("chestIndex"), request.parameters.Text("adsImpressionId"));
  });
}

}  // namespace backend
