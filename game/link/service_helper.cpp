/*
 * Translates between records with named fields and the lists of bare values that the server uses,
 * guided by the descriptions in ServiceMeta. A request is looked up with getMeta and written by
 * makeIn; a message goes through parseOut, which finds its service and has parseOutValue name the
 * values.
 */
#include "game/link/service_helper.h"

#include "engine/base/error.h"
#include "game/text/texts.h"

#include <algorithm>

const Service& ServiceHelper::getMeta(std::string_view name) {
    const std::string known = trimmed(name);
    const size_t point = known.find('.');
    // Exactly one point is required: "2.1" passes, "21" and "2.1.3" don't.
    if (point == std::string::npos || known.find('.', point + 1) != std::string::npos)
        throw Error("service name must like this: 2.1, not \"" + std::string(name) + "\"");
    if (const Service* service = ServiceMeta::find(known)) return *service;
    throw Error("no service " + known);
}

Value ServiceHelper::makeIn(const Service& service, const Value& record) {
    // A field unknown to the service is reported, but can't get into the list, which is built from
    // service.ins alone.
    for (const Value::Entry& field : record.fields())
        if (!std::ranges::count(service.ins, field.name()))
            guarded("a request",
                    [&] { throw Error(service.name + " takes no " + std::string(field.name())); });
    Value values = List();
    // With the fields a, b and c, a record of a and c gives [a, c], and c stands where b belongs.
    // So only fields at the end can be left out without moving others.
    for (const std::string& name : service.ins)
        if (Value value = record.get(name); !value.isNothing()) values.add(std::move(value));
    return List{service.service, service.event, values};
}

ServiceHelper::Answer ServiceHelper::parseOut(const Value& list) {
    if (list.size() <= 2 || !list.isList()) throw Error("socket receive's table length tooooo small");
    std::string service = list[0].text(), event = list[1].text();
    // A message that begins with 14 and 100 is looked up as "14.100".
    const Service* found = ServiceMeta::find(service + "." + event);
    if (!found) throw Error("ServiceMeta not found!  service_id:" + service + ",event_id:" + event);
    if (list[2].isNothing()) throw Error("socket receive's table not obj in the index=3!");
    return {*found, parseOutValue(list[2], found->outs)};
}

Value ServiceHelper::parseOutValue(const Value& values, const std::vector<AnswerField>& outs) {
    // Nothing at all is accepted and read like an empty list.
    if (!values.isList() && !values.isNothing()) throw Error("an answer holds a value where a list belongs");
    std::span<const Value> items = values.items();
    Value record = Record();
    record.reserve(outs.size());
    for (size_t i = 0; i < outs.size(); i++) {
        const AnswerField& field = outs[i];
        if (!field.isList) {
            // A plain field for which the server sent no value is missing from the record, while a
            // list field is always there, if need be empty. Surplus values are ignored.
            if (i < items.size()) record.append(field.key, items[i]);
            continue;
        }
        Value elements = List();
        if (i < items.size())
            for (const Value& element : items[i].items()) elements.add(parseOutValue(element, field.meta));
        record.append(field.key, elements);
    }
    return record;
}
