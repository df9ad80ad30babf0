/*
 * Ties the members of an account to the names they have in serialized form. The authentication
 * service's answers and the accounts stored on the device depend on these names, so renaming one
 * breaks the reading of existing data, while a C++ member can be renamed freely.
 */
#include "platform/api/player_account.h"

#include "engine/core/fields.h"

FIELDS(platform::PlayerAccountData, {"fiu", &R::Fiu}, {"bundleId", &R::BundleId}, {"platform", &R::Platform},
       {"buildNumber", &R::BuildNumber}, {"deviceType", &R::DeviceType}, {"clientVersion", &R::ClientVersion},
       {"language", &R::Language}, {"osVersion", &R::OsVersion}, {"region", &R::Region})
FIELDS(platform::PlayerAccount, {"tenantId", &R::TenantId}, {"id", &R::Id},
       {"securityToken", &R::SecurityToken}, {"bannedUntil", &R::BannedUntil}, {"banReason", &R::BanReason},
       {"lastLogin", &R::LastLogin}, {"createdAt", &R::CreatedAt}, {"updatedAt", &R::UpdatedAt},
       {"accountData", &R::AccountData})
