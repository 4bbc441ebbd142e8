/*
 * Builds a small hierarchy of types once and then treats UaInformationModelOptional as a tree view
 * would: it reads rows and check states and clicks by setting the check state. Parts are written
 * as text such as A/O, which pathOf() turns into a browse path for the constructor and indexOf()
 * into a row of the model. The selection is turned back into such text and compared with what is
 * expected. The tests share the types from initTestCase(), so their node ids must not clash.
 */
#include "project/loadedmodels.h"
#include "services/instances/instantiator.h"
#include "support/basemodel.h"
#include "tree/uainformationmodeloptional.h"

#include <QAbstractItemModelTester>
#include <QTest>

using namespace Qt::StringLiterals;

/// A type with the optional parts A, which holds the mandatory M and the optional O, and B with the
/// optional P. A subtype declares B anew, without P.
class tst_UaInformationModelOptional : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        BaseModel::create({ u"http://example.org/UA/"_s, u"http://example.org/Plant/"_s });
        ZuVideNode *type = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1, 1 }, u"Base"_s);
        ZuVideNode *a = addPart(type, 2, u"A"_s, BaseNodeId::Optional);
        addPart(a, 3, u"M"_s, BaseNodeId::Mandatory);
        addPart(a, 4, u"O"_s, BaseNodeId::Optional);
        addPart(addPart(type, 5, u"B"_s, BaseNodeId::Optional), 10, u"P"_s, BaseNodeId::Optional);
        addPart(type, 6, u"<C>"_s, BaseNodeId::OptionalPlaceholder);
        // Most tests open Pump, so A is inherited and B comes from two types, with P only below
        // the older B.
        m_pType = BaseModel::addSubtype({ 1, 1 }, { 7, 1 }, u"Pump"_s);
        m_pNewB = addPart(m_pType, 8, u"B"_s, BaseNodeId::Optional);
        addPart(m_pType, 9, u"Always"_s, BaseNodeId::Mandatory);
    }
    void cleanupTestCase() { clearLoadedModels(); }

    void choice_data()
    {
        QTest::addColumn<QString>("checked");
        QTest::addColumn<QString>("clicks");
        // Shorter paths come first, then the order of names; a name in parentheses has a row that
        // is not fully checked, as some option below it is off.
        QTest::addColumn<QString>("expected");

        QTest::newRow("nothing") << u""_s << u""_s << u"Always"_s;
        QTest::newRow("before") << u"A/O B"_s << u""_s << u"A Always (B) A/M A/O"_s;
        QTest::newRow("parent only") << u"A"_s << u""_s << u"(A) Always A/M"_s;
        QTest::newRow("down") << u""_s << u"A"_s << u"A Always A/M A/O"_s;
        QTest::newRow("up") << u""_s << u"A/O"_s << u"A Always A/M A/O"_s;
        // The first click checks A with M and O, the second takes O away, which leaves A partly
        // checked instead of removing it.
        QTest::newRow("parent stays") << u""_s << u"A A/O"_s << u"(A) Always A/M"_s;
        QTest::newRow("away again") << u"A/O B"_s << u"A"_s << u"Always (B)"_s;
        // P is declared only in Base, yet it can be chosen below the B that Pump declares anew.
        QTest::newRow("inherited") << u"B/P"_s << u""_s << u"Always B B/P"_s;
        // Always cannot be unchecked, and a click on M does not bring in the optional A.
        QTest::newRow("mandatory") << u""_s << u"Always A/M"_s << u"Always"_s;
    }
    void choice()
    {
        QFETCH(const QString, checked);
        QFETCH(const QString, clicks);
        QFETCH(const QString, expected);
        QList<UaBrowsePath> paths;
        for (const QString &text : checked.split(u' ', Qt::SkipEmptyParts))
            paths.append(pathOf(text));
        UaInformationModelOptional model(m_pType, paths);
        // Watches the model from before the first click, so a wrong signal or index during
        // setData() ends the run at once.
        const QAbstractItemModelTester tester(
            &model, QAbstractItemModelTester::FailureReportingMode::Fatal);
        for (const QString &text : clicks.split(u' ', Qt::SkipEmptyParts)) {
            const QModelIndex index = indexOf(model, text);
            // A partly checked row does not count as checked, so a click on it asks for the full
            // check.
            const bool isChecked = index.data(Qt::CheckStateRole).toInt() == Qt::Checked;
            model.setData(index, isChecked ? Qt::Unchecked : Qt::Checked, Qt::CheckStateRole);
        }

        QStringList result;
        for (const UaBrowsePath &path : model.allSelectedChildren().keys()) {
            QStringList names;
            for (int i = 0; i < path.browsePathLength(); ++i)
                names.append(path.at(i).name());
            const QString name = names.join(u'/');
            const int state = indexOf(model, name).data(Qt::CheckStateRole).toInt();
            result.append(state == Qt::Checked ? name : u"(%1)"_s.arg(name));
        }
        QCOMPARE(result.join(u' '), expected);
    }

    void tree()
    {
        const UaInformationModelOptional model(m_pType, { pathOf(u"B"_s) });
        // B stands under Pump alone because the newer declaration hides that of Base. The
        // placeholder <C> gets no row, and BaseObjectType has a heading but no parts.
        QCOMPARE(rowsOf(model), u"BaseObjectType: Base: A Pump: Always B"_s);
        QCOMPARE(model.selectedChildren(), { m_pNewB });
    }

    /// An override repeats neither the B of what it overrides nor the parts of its type.
    void treeOfDeclaration()
    {
        ZuVideNode *plant = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 11, 1 }, u"X"_s);
        ZuVideNode *big = BaseModel::addSubtype({ 11, 1 }, { 12, 1 }, u"Y"_s);
        addPart(addPart(plant, 13, u"Part"_s, BaseNodeId::Mandatory, { 7, 1 }), 14, u"B"_s,
                BaseNodeId::Optional);
        ZuVideNode *part = addPart(big, 15, u"Part"_s, BaseNodeId::Mandatory, { 7, 1 });
        // This Part has no children of its own; what can be chosen comes from its type Pump and
        // from the Part of X.
        QVERIFY(Instantiator::hasOptionalChildren(part));
        QCOMPARE(rowsOf(UaInformationModelOptional(part, {})),
                 u"BaseObjectType: Base: A Pump: Always Part: B"_s);
    }

private:
    static QString rowsOf(const UaInformationModelOptional &model)
    {
        QStringList rows;
        for (int type = 0; type < model.rowCount(); ++type) {
            const QModelIndex index = model.index(type, 0);
            rows.append(index.data().toString() + u':');
            for (int row = 0; row < model.rowCount(index); ++row)
                rows.append(model.index(row, 0, index).data().toString());
        }
        return rows.join(u' ');
    }
    static ZuVideNode *addPart(ZuVideNode *parent, quint32 id, const QString &name,
                               BaseNodeId modellingRule,
                               const UaNodeId &type = BaseNodeId::BaseObjectType)
    {
        return BaseModel::addChild(parent, ZuVideNode::Object, { id, 1 }, name, type,
                                   modellingRule);
    }
    static UaBrowsePath pathOf(const QString &text)
    {
        UaBrowsePath path;
        for (const QString &name : text.split(u'/'))
            path.appendBrowseName({ name, 1 });
        return path;
    }
    static QModelIndex indexOf(const QAbstractItemModel &model, const QString &text)
    {
        // Parts stand below the type that declares them, so the types are tried in turn: A/O is
        // not found under BaseObjectType but under Base.
        for (int type = 0; type < model.rowCount(); ++type) {
            QModelIndex index = model.index(type, 0);
            for (const QString &name : text.split(u'/')) {
                const QModelIndexList found
                    = model.match(model.index(0, 0, index), Qt::DisplayRole, name, 1,
                                  Qt::MatchExactly | Qt::MatchCaseSensitive);
                index = found.value(0);
            }
            if (index.isValid())
                return index;
        }
        return {};
    }

    ZuVideNode *m_pType = nullptr;
    // Tells the B of Pump from the B of Base, which has the same name.
    ZuVideNode *m_pNewB = nullptr;
};

QTEST_MAIN(tst_UaInformationModelOptional)
#include "tst_uainformationmodeloptional.moc"
