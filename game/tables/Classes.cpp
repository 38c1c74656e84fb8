#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Multilanguage.h"
#include "game/tables/TableRows.h"
#include "game/tables/TaskTypes.h"

namespace {

/// One column of a row, found by its place instead of by a member of its own.
class ColumnField final : public FieldInfo {
public:
    explicit ColumnField(const TableColumn& column) : column(column) {}

    Value Get(void* object, const Value&) const override {
        auto& row = *static_cast<BaseProtocol*>(object);
        switch (column.type) {
            case ColumnType::Int: return row.Field<int32_t>(column);
            case ColumnType::Float: return row.Field<float>(column);
            case ColumnType::String: return row.Field<std::string>(column);
            case ColumnType::Bool: return row.Field<bool>(column);
        }
        return {};
    }
    void Set(void* object, const Value& value, const Resolver*) const override {
        auto& row = *static_cast<BaseProtocol*>(object);
        switch (column.type) {
            case ColumnType::Int: row.Field<int32_t>(column) = Convert<int32_t>::From(value, nullptr); break;
            case ColumnType::Float: row.Field<float>(column) = Convert<float>::From(value, nullptr); break;
            case ColumnType::String: row.Field<std::string>(column) = Convert<std::string>::From(value, nullptr); break;
            case ColumnType::Bool: row.Field<bool>(column) = Convert<bool>::From(value, nullptr); break;
        }
    }
    void Copy(void* to, const void* from, const CopyMap&) const override {
        Set(to, Get(const_cast<void*>(from), {}), nullptr);
    }

private:
    TableColumn column;
};

class MakeRow final : public OperationInfo {
public:
    explicit MakeRow(const ClassInfo& type) : type(type) { isForScripts = true; }
    Value Call(void*, std::span<const Value>, const Value&) const override { return Record{type.makeRecord(), &type}; }
    size_t ArgumentCount() const override { return 0; }
    bool Accepts(size_t, const Value&) const override { return false; }

private:
    const ClassInfo& type;
};

std::vector<std::vector<std::string>> OrderOf(BaseProtocol& row) {
    std::vector<std::vector<std::string>> order;
    for (auto& [column, type] : row.GetOrder()) order.push_back({column, type});
    return order;
}

/// What the row classes have in common is written down once here: there are too many of them for a template each.
void DescribeRow(ClassInfo& info, const char* name, std::shared_ptr<void> (*make)(), bool isForScripts) {
    if (!info.name.empty()) return;
    info.name = name;
    info.isForScripts = isForScripts;
    info.makeRecord = make;
    info.base = &ClassInfo::Of<BaseProtocol>();
    if (isForScripts) info.constructors.push_back(std::make_unique<MakeRow>(info));
    for (const TableColumn& column : static_cast<BaseProtocol*>(make().get())->Columns())
        for (const char* prefix : {"m_", ""}) {
            auto field = std::make_unique<ColumnField>(column);
            field->name = std::string(prefix) + column.name;
            field->isForScripts = isForScripts;
            field->isForTemplates = *prefix;  // once is enough to copy it
            info.fields.push_back(std::move(field));
        }
    ClassInfo::Add(info);
}

using IdsAndRows = std::vector<std::pair<Value, Value>>;

class Table : public Container {
public:
    virtual void ReplaceWith(const IdsAndRows& entries) = 0;  ///< all rows or, when one of them is wrong, none
};

/// A table as scripts see it: a dictionary from id to row. Somebody may hold any row that ever was in it, so the rows of a
/// replaced table stay alive.
template <class Row>
class TableView final : public Table {
public:
    explicit TableView(OrderedMap<int32_t, Row>& rows) : rows(rows) {}
    bool IsMap() const override { return true; }
    size_t Count() const override { return rows.Count(); }
    Value At(size_t position) const override { return Show(&std::next(rows.begin(), position)->second); }
    Value KeyAt(size_t position) const override { return int64_t(std::next(rows.begin(), position)->first); }
    Value Find(const Value& key) const override { return Show(rows.Find(int32_t(WholeNumberOf(key)))); }
    void Set(const Value& key, const Value& value) override { rows.Set(int32_t(WholeNumberOf(key)), RowOf(value)); }
    void Add(const Value&) override { throw Error("a row is put into a table by its id"); }
    bool Remove(const Value&) override { throw Error("a table is only replaced as a whole"); }
    void Clear() override { ReplaceWith({}); }
    void ReplaceWith(const IdsAndRows& entries) override {
        static std::vector<OrderedMap<int32_t, Row>> replaced;
        OrderedMap<int32_t, Row> next;
        for (auto& [id, row] : entries) next.Set(int32_t(WholeNumberOf(id)), RowOf(row));
        replaced.push_back(std::exchange(rows, std::move(next)));
    }
    IdsAndRows Entries() const override {
        IdsAndRows entries;
        for (auto& [id, row] : rows) entries.emplace_back(int64_t(id), Show(&row));
        return entries;
    }

private:
    static const Row& RowOf(const Value& value) {
        auto* row = value.As<Record>();
        if (!row || row->type != &ClassInfo::Of<Row>()) ThrowWrongKind(ClassInfo::Of<Row>().name.c_str(), value);
        return *static_cast<const Row*>(row->object.get());
    }
    static Value Show(Row* row) {
        return row ? Value(Record{std::shared_ptr<void>(std::shared_ptr<void>(), row), &ClassInfo::Of<Row>()})
                   : Value();
    }
    OrderedMap<int32_t, Row>& rows;
};

template <class Row>
std::shared_ptr<Table> View(OrderedMap<int32_t, Row>& rows) {
    return std::make_shared<TableView<Row>>(rows);
}

/// Writing replaces all rows of the table.
class TableField final : public FieldInfo {
public:
    explicit TableField(std::shared_ptr<Table> (*view)(ExcelData&)) : view(view) { isForScripts = true; }
    Value Get(void* object, const Value&) const override {
        return std::shared_ptr<Container>(view(*static_cast<ExcelData*>(object)));
    }
    void Set(void* object, const Value& value, const Resolver*) const override {
        auto rows = Convert<std::shared_ptr<Container>>::From(value, nullptr);
        view(*static_cast<ExcelData*>(object))->ReplaceWith(rows ? rows->Entries() : IdsAndRows());
    }
    void Copy(void*, const void*, const CopyMap&) const override {}

private:
    std::shared_ptr<Table> (*view)(ExcelData&);
};

void RegisterTaskEnums() {
    RegisterEnum<TaskCategory01>("TaskCategory01", {{"PVE", TaskCategory01::PVE}, {"PVP", TaskCategory01::PVP}});
    RegisterEnum<TaskCategory02>("TaskCategory02",
                                 {{"Stage", TaskCategory02::Stage}, {"Match", TaskCategory02::Match}});
#define GOAL(name) {#name, TaskCategory03::name}
    RegisterEnum<TaskCategory03>("TaskCategory03", {GOAL(Finish),
                                                    GOAL(Ranking),
                                                    GOAL(FinishTime),
                                                    GOAL(DriftTimes),
                                                    GOAL(NitrogenInjectionTimes),
                                                    GOAL(SecondaryNitrogenInjectionTimes),
                                                    GOAL(LeapTimes),
                                                    GOAL(DriftDistance),
                                                    GOAL(CurrentNitroLV1Time),
                                                    GOAL(CurrentNitroLV2Time),
                                                    GOAL(LeapOnceDistance),
                                                    GOAL(DriftTotalDistance),
                                                    GOAL(NitrogenInjectionTotalTime),
                                                    GOAL(SecondaryNitrogenInjectionTotalTime),
                                                    GOAL(LeapTotalDistance),
                                                    GOAL(HitOtherCarRollOverCount),
                                                    GOAL(CarDeadCount),
                                                    GOAL(HitCount),
                                                    GOAL(CountDown),
                                                    GOAL(TurboEjectiongCount),
                                                    GOAL(TriggerBoostCount)});
#undef GOAL
    RegisterEnum<TaskObj>(
        "TaskObj", {{"TaskOne", TaskObj::TaskOne}, {"TaskTwo", TaskObj::TaskTwo}, {"TaskThree", TaskObj::TaskThree}});
}

}  // namespace

void ExcelData::Describe(ClassDescription<ExcelData>& about) {
    about.ForScripts();
    about.StaticProperty("Instance", &ExcelData::Instance);
}

void RegisterTableClasses() {
    if (!ClassInfo::Of<ExcelData>().name.empty()) return;
    RegisterClass<BaseProtocol>("BaseProtocol");
    ClassDescription<BaseProtocol> aboutRows(ClassInfo::Of<BaseProtocol>());
    aboutRows.ForScripts();
    aboutRows.Operation("GetOrder", [](BaseProtocol& row) { return OrderOf(row); });
#define TABLE(table, isForScripts)                                                                           \
    DescribeRow(                                                                                             \
        ClassInfo::Of<table>(), #table, []() -> std::shared_ptr<void> { return std::make_shared<table>(); }, \
        isForScripts);
#define I(column)
#define F(column)
#define S(column)
#define B(column)
#define END(table)
#include "game/tables/tables.def"

    RegisterClass<ExcelData>("ExcelData");
    auto& store = ClassInfo::Of<ExcelData>().fields;
#define TABLE(table, isForScripts)                                                                        \
    store.push_back(std::make_unique<TableField>([](ExcelData& data) { return View(data.table##Dic); })); \
    store.back()->name = #table "Dic";
#define I(column)
#define F(column)
#define S(column)
#define B(column)
#define END(table)
#include "game/tables/tables.def"

    RegisterTaskEnums();
    RegisterClass<Multilanguage>("Multilanguage");
    RegisterEnum<LanguageType>("Multilanguage.LanguageType", {{"UNKNOWN", LanguageType::UNKNOWN},
                                                              {"CN", LanguageType::CN},
                                                              {"EN", LanguageType::EN},
                                                              {"MAX_COUNT", LanguageType::MAX_COUNT}});
    using Kind = Multilanguage::StringDataType;
    RegisterEnum<Kind>("Multilanguage.StringDataType", {{"eStringUI", Kind::eStringUI},
                                                        {"eStringGuide", Kind::eStringGuide},
                                                        {"eStringMessage", Kind::eStringMessage},
                                                        {"eStringProp", Kind::eStringProp}});
}
