#pragma once

namespace configuration {

// Which quality level a device gets that is listed by its tier, its model or its graphics card.
struct QualityIdMap {
  std::string id;
  int32_t quality = 0;
};
struct QualityConfig {
  std::vector<QualityIdMap> deviceTierMapping, deviceModelMapping, graphicCardNameMapping;
};

}  // namespace configuration
