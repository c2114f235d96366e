#pragma once

#include "engine/net/http.h"

// The JSON of a web page that answers the game: the login centre, a channel's shop. It may stand between bold
// tags. Nothing when the page didn't come or holds none.
Value readPage(const HttpAnswer& answer);
