/*
 * Checks the defaults of the feature switches and that a stored setting counts from the next query
 * on. init() sends the settings to a temporary folder and clears them, so each test and data row
 * starts from the defaults.
 */
#include "core/availablefeatures.h"
#include "core/quorvanesettings.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_AvailableFeatures : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        QVERIFY(m_folder.isValid());
        QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, m_folder.path());
        SettingsStore().clear();
    }

    void emptyStoreGivesDefaults()
    {
        // Not all defaults are off: this one is on although documentation itself is off.
        QVERIFY(AvailableFeatures::isDocumentationMarkDownEnabled());
        QVERIFY(!AvailableFeatures::isDocumentationEnabled());
        QVERIFY(!AvailableFeatures::haveUnion());
        QVERIFY(QuorvaneSettingsAccess::NodeAccessInfo_AddDefaultScopes());
        QCOMPARE(QuorvaneSettingsAccess::NodeAccessInfo_Mode(), 0);
    }

    void settingsTakeEffectAtOnce_data()
    {
        QTest::addColumn<QString>("key");
        QTest::newRow("access rights") << u"NodeAccessInfo/Enabled"_s;
        QTest::newRow("simple view") << u"SimpleExtensionsView/Enabled"_s;
    }
    void settingsTakeEffectAtOnce()
    {
        QFETCH(const QString, key);
        // Asked before the value is stored, so that an answer kept from the first query would be
        // noticed.
        QVERIFY(!AvailableFeatures::isExtensionsViewEnabled());
        SettingsStore().setValue(key, true);
        QVERIFY(AvailableFeatures::isExtensionsViewEnabled());
        // Shows that the store writes into the folder of the test.
        QVERIFY(QFile::exists(m_folder.filePath(u"velmora/quorvane/quorvane.ini"_s)));
    }

private:
    QTemporaryDir m_folder;
};

QTEST_GUILESS_MAIN(tst_AvailableFeatures)
#include "tst_availablefeatures.moc"
