/*
 * Names the members of the device lists, whose entries each pair an id with a quality level.
 */
#include "configuration/quality_config.h"

#include "engine/core/fields.h"

FIELDS(configuration::QualityIdMap, {"id", &R::id}, {"quality", &R::quality})
FIELDS(configuration::QualityConfig, {"deviceTierMapping", &R::deviceTierMapping},
       {"deviceModelMapping", &R::deviceModelMapping}, {"graphicCardNameMapping", &R::graphicCardNameMapping})
