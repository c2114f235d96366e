#pragma once

#include "localserver/local_server.h"

// Another server says the same in other words: numbers are texts, an empty list is nothing, lists stand the
// other way round where no order was agreed, and what needn't be said when there is nothing to say isn't
// said. With ZQ_OTHER_SERVER in the environment every Player meets it.
Value sayOtherwise(const Service& service, const Value& record);
