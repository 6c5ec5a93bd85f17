#include "tools/maps/Jpeg.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <vector>

#include <jpeglib.h>

namespace Corvane::Maps {

namespace {

/// JPEG keeps brightness, blue and red: of a relief what its slopes have in common, next to
/// nothing, and how they differ. Gentle hills are long waves, and a low Sun shows them: those stay
/// fine, or the ground falls into squares.
void SuitRelief(jpeg_compress_struct& job, int quality) {
    constexpr double Finest = 5, Coarsest = 40, Shortest = 6;
    unsigned steps[DCTSIZE2];
    for (int i = 0; i < DCTSIZE2; ++i) {
        const double wave = std::min(std::hypot(i / DCTSIZE, i % DCTSIZE) / Shortest, 1.0);
        steps[i] = unsigned(std::lerp(Finest, Coarsest, wave * wave) + 0.5);
    }
    jpeg_add_quant_table(&job, 0, steps, jpeg_quality_scaling(quality), TRUE);
    for (int part = 0; part < 3; ++part)
        job.comp_info[part].quant_tbl_no = 0;
}

std::string Encode(const Picture& picture, int quality, JpegKind kind, bool isProgressive) {
    jpeg_compress_struct job;
    jpeg_error_mgr errors;
    job.err = jpeg_std_error(&errors);  // Out of memory ends the program.
    jpeg_create_compress(&job);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&job, &bytes, &size);
    job.image_width = picture.Width();
    job.image_height = picture.Height();
    job.input_components = 3;
    job.in_color_space = JCS_RGB;
    jpeg_set_defaults(&job);
    jpeg_set_quality(&job, quality, TRUE);
    job.optimize_coding = TRUE;
    if (isProgressive)
        jpeg_simple_progression(&job);
    if (kind == JpegKind::Relief)
        SuitRelief(job, quality);
    if (kind == JpegKind::Even)
        job.comp_info[0].h_samp_factor = job.comp_info[0].v_samp_factor = 1;

    jpeg_start_compress(&job, TRUE);
    std::vector<unsigned char> row(size_t(picture.Width()) * 3);
    const auto toByte = [](float part) {
        return static_cast<unsigned char>(std::lround(std::clamp(part, 0.f, 1.f) * 255));
    };
    for (int y = 0; y < picture.Height(); ++y) {
        for (int x = 0; x < picture.Width(); ++x) {
            const Engine::Vector3& pixel = picture.At(x, y);
            row[3 * x] = toByte(pixel.x);
            row[3 * x + 1] = toByte(pixel.y);
            row[3 * x + 2] = toByte(pixel.z);
        }
        JSAMPROW line = row.data();
        jpeg_write_scanlines(&job, &line, 1);
    }
    jpeg_finish_compress(&job);
    jpeg_destroy_compress(&job);
    std::string file(reinterpret_cast<char*>(bytes), size);
    std::free(bytes);
    return file;
}

}  // namespace

std::string EncodeJpeg(const Picture& picture, int quality, JpegKind kind) {
    // Which way is shorter depends on the picture.
    std::string plain = Encode(picture, quality, kind, false);
    std::string progressive = Encode(picture, quality, kind, true);
    return progressive.size() < plain.size() ? progressive : plain;
}

}  // namespace Corvane::Maps
