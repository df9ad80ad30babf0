#pragma once

#include "backend/services.h"

namespace backend {

struct Order;

// What documents have sold for money stays in the database, with its contents: orders come late, and by then operators may
// sell something else.
void KeepSoldGoods(const Documents& documents, Database& database);

// The documents of an order, as far as they say what was sold: for Documents::Reading. Null: those that hold now. Without a
// name they are the latest in which its pack and its product belong together.
json::Value GoodsOf(Services& services, const Order& order);

}  // namespace backend
