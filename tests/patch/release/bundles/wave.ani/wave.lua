Clip "wave" {length = 1, loop = true, nodes = {Box = {turn = {y = straight {0, 0, 1, 360}}}}}
