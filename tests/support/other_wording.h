#pragma once

#include "localserver/local_server.h"

// Another server says the same in other words: numbers are texts, an empty list is nothing, and what needn't
// be said when there is nothing to say isn't said. With ZQ_OTHER_SERVER=1 in the environment every Player
// meets it. With ZQ_OTHER_SERVER=order lists also stand the other way round where no order was agreed; tests
// that count on one fail then.
Value sayOtherwise(const Service& service, const Value& record);
