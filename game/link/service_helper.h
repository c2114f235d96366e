#pragma once

#include "engine/base/value.h"
#include "game/link/service_meta.h"

// Turns request records into the lists that the server reads, and the lists it writes into records.
namespace ServiceHelper {

// The service of that name ("2.1"). Fails with an Error on any other form and on an unknown service.
const Service& getMeta(std::string_view name);
// The request as a list: service, event, and the values of the record in the order of the service's fields. A
// field that the record lacks is left out, and those behind it move up.
Value makeIn(const Service& service, const Value& record);

// What the server sent: the service it belongs to, and the record.
struct Answer {
    const Service& service;
    Value data;
};
// Fails with an Error on a list that is no answer, or that belongs to an unknown service.
Answer parseOut(const Value& list);
Value parseOutValue(const Value& values, const std::vector<AnswerField>& outs);

} // namespace ServiceHelper
