/*
 * Finds out what would be lost if an export replaced a file. The constructor checks in turn
 * whether the file can be read, comes from this program, is unchanged and holds no other models,
 * and stops at the first reason for a loss. mayReplace() puts that reason to the user, or agrees
 * at once when there is none.
 */
#include "earlierexport.h"

#include "core/namespaceglobals.h"
#include "core/usermessage.h"
#include "core/versionnumber.h"
#include "nodeset/documenthash.h"
#include "nodeset/xmlreadernewschema.h"

#include <algorithm>

using namespace Qt::StringLiterals;

/// What the program tells in its files about itself; null in the files of others.
static XmlElement programInfo(const XmlDocument &document)
{
    for (const XmlElement extension : document.root().firstChild("Extensions")) {
        for (const XmlElement content : extension) {
            if (content.isNamed("ModelInfo")
                && content.isIn(NamespaceGlobals::Schema_Velmora_Extensions))
                return content;
        }
    }
    return {};
}

EarlierExport::EarlierExport(const QString &fileName, const QList<QStringList> &modelUris)
{
    const XmlDocument document = XmlDocument::read(fileName, XmlDocument::Check::WellFormed);
    // Such a file does not count as foreign, since nothing is known of its origin.
    if (document.root().isNull()) { // as after a merge with conflicts
        m_strLoss = tr("%1 cannot be read as XML.").arg(fileName);
        return;
    }
    const XmlElement info = programInfo(document);
    m_bForeign = info.isNull();
    if (m_bForeign) {
        m_strLoss = tr("%1 was not written by Quorvane.").arg(fileName);
        return;
    }
    // Set before the digest is compared, so it also holds for a file that was changed.
    m_bThisVersion
        = VersionNumber::fromString(info.attribute("Version")) == VersionNumber::current();
    // The digest leaves out this attribute, so the stored one can be compared with that of the
    // complete content.
    if (info.attribute("Hash") != DocumentHash::ofXml(document.content())) {
        m_strLoss = tr("%1 was changed since Quorvane wrote it.").arg(fileName);
        return;
    }
    QStringList others;
    QStringList usedUris;
    XmlReaderNewSchema(fileName, document).readNamespaceUris(fileName, others, usedUris);
    // Each model accounts for one URI at most, the first in its list that the file holds. If the
    // file holds "old" and "B", exporting a model with the URIs "new" and "old" removes "old" and
    // leaves "B" as the loss.
    for (const QStringList &uris : modelUris) {
        const auto isHeld = [&others](const QString &uri) { return others.contains(uri); };
        if (const auto held = std::ranges::find_if(uris, isHeld); held != uris.end())
            others.removeOne(*held);
    }
    if (!others.isEmpty())
        m_strLoss = tr("%1 also holds other models: %2.").arg(fileName, others.join(", "_L1));
}

bool EarlierExport::mayReplace(const QString &moreLoss) const
{
    using enum UserMessage::Answer;
    if (m_strLoss.isEmpty())
        return true;
    const QString notice = m_bForeign
        ? tr("An export holds no comments, and each text in one language only.") + u' '
        : QString();
    const UserMessage question{ .kind = UserMessage::Kind::Question,
                                .title = tr("Export XML"),
                                .text
                                = moreLoss.isEmpty() ? m_strLoss : m_strLoss + u'\n' + moreLoss,
                                .informativeText
                                = notice + tr("Do you want to replace what is there?"),
                                .answers = { Yes, No },
                                .harmlessAnswer = No };
    // Any answer but Yes keeps the file.
    return question.show() == Yes;
}
