#pragma once

#include "backend/services.h"

namespace backend {

struct Order;

// Stores in the database what the documents sell for money, and what each product contains: orders may come
// late, when operators already sell something else.
void KeepSoldGoods(const Documents& documents, Database& database);

// Returns the documents that say what an order has bought, for Documents::Reading. Null: the current ones. If
// the order's own version is unknown, these are the latest documents that sell its pack under its sku.
json::Value DocumentsForOrder(Services& services, const Order& order);

}  // namespace backend
