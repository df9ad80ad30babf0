#pragma once

namespace configuration {

// The quality level of devices that are listed by tier, model or graphics card.
struct QualityIdMap {
  std::string id;
  int32_t quality = 0;
};
struct QualityConfig {
  std::vector<QualityIdMap> deviceTierMapping, deviceModelMapping, graphicCardNameMapping;
};

}  // namespace configuration
