#include "tools/pack/Converter.h"
#include "tools/pack/Tables.h"
#include "tools/pack/cars/CarFiles.h"

const std::vector<ConverterEntry>& Converters() {
    static const std::vector<ConverterEntry> converters = {
        {".table.json", ConvertTable},
        {".car.json", cars::ConvertCar},
    };
    return converters;
}
