#include "tools/pack/Converter.h"

const std::vector<ConverterEntry>& Converters() {
    static const std::vector<ConverterEntry> converters = {};
    return converters;
}
