/*
 * Turns models and model files into bytes that can be compared. modelContents() exports the
 * changeable models as they are in memory, savedContent() reads a file, and both go through
 * withoutDictionaries(), so that the two sides lack the same parts. firstDifference() then shows
 * where two of them part.
 */
#include "modelcontents.h"

#include "modelfiles/binaryexporter.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "support/filecontent.h"

#include <algorithm>

using namespace Qt::StringLiterals;

QByteArray withoutDictionaries(QByteArray content)
{
    for (const auto &[begin, end] :
         { std::pair("<opc:TypeDictionary"_ba, "</opc:TypeDictionary>"_ba),
           std::pair("<xs:schema"_ba, "</xs:schema>"_ba) }) {
        // The binary format puts a 4-byte length before each string, so the cut starts there: a
        // text found at byte 100 is cut from 96 on. One that is not found gives -1 - 4 = -5, which
        // the check below skips.
        const qsizetype start = content.indexOf(begin) - qsizetype(sizeof(qint32));
        const qsizetype last = content.indexOf(end, start);
        if (start <= 0 || last <= 0)
            continue;
        qsizetype size = last + end.size() - start;
        if (content.mid(start + size, 1) == "\n") // official ones lack it
            ++size;
        content.remove(start, size);
    }
    return content;
}

QList<quint16> changeableModels()
{
    QList<quint16> models;
    const ProjectModel *project = ProjectModel::current();
    for (const ProjectModelNodeModel *model :
         project ? project->models() : QList<ProjectModelNodeModel *>()) {
        const int index = model->namespaceIndex();
        // What a locked model may still follow has a check of its own.
        if (index > 0 && project->isWritableModel(model->namespaceUri())
            && ModelLocking::createInstace()->canEditModel(index))
            models.append(quint16(index));
    }
    return models;
}

ModelContents modelContents()
{
    ModelContents contents;
    for (const quint16 model : changeableModels())
        contents.insert(UaNodeId::namespaceUri(model),
                        withoutDictionaries(BinaryExporter::fileContent(model)));
    return contents;
}

QByteArray savedContent(const QString &fileName)
{
    return withoutDictionaries(fileContent(fileName));
}

QString firstDifference(const QByteArray &before, const QByteArray &now)
{
    // Where one content only continues the other, this is the length of the shorter. At 1000 the
    // excerpt covers the bytes 850 to 1149, at 40 it begins at 0.
    const qsizetype position = std::ranges::mismatch(before, now).in1 - before.begin();
    const auto readable = [position](const QByteArray &content) {
        QString text
            = QString::fromLatin1(content.mid(std::max<qsizetype>(position - 150, 0), 300));
        text.removeIf([](QChar c) { return !c.isPrint(); });
        return text;
    };
    return u"\n-%1\n+%2"_s.arg(readable(before), readable(now));
}
