// Parts of the race view keep their state in their own source; what its template sets of them is described there as well.
#pragma once

#include "engine/classes/Describe.h"

template <class View, class Part, class T>
void PartField(ClassDescription<View>& about, const char* name, std::shared_ptr<Part> View::*part, T Part::*member) {
    about.Property(
        name, [=](View& view) -> const T& { return (*(view.*part)).*member; },
        [=](View& view, T value) { (*(view.*part)).*member = std::move(value); });
}
